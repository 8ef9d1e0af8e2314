import { makeFailure, makeSuccess, type Result } from '~/base/result.ts';
import { isPrivateLine } from '~/platform/private_line.ts';
import { t } from '~/ui_kit/translations/index.ts';

/** The address of a server as it is stored, or a sentence on what is wrong with it. `emptyError` is for none at all. */
export function validateCloudURL(text: string, emptyError: string): Result<string, string> {
  const address = text.trim().replace(/\/+$/, '');
  if (!address) return makeFailure(emptyError);
  if (!/^https?:/i.test(address)) return makeFailure(t('settings.menu.invalidCloudURLScheme'));
  if (/\s/.test(address)) return makeFailure(t('settings.menu.cloudURLWithSpace'));
  if (!URL.canParse(address)) return makeFailure(t('settings.menu.incompleteCloudURL'));
  const url = new URL(address);
  if (url.username || url.password) return makeFailure(t('settings.menu.cloudURLWithPassword'));
  // Browsers forbid any other to an app that came over https.
  if (!isPrivateLine(url)) return makeFailure(t('settings.menu.openCloudURL'));
  return makeSuccess(address);
}
