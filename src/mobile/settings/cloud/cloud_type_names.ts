/*
 * Maps each kind of cloud to the name that people see for it.
 */
import { t } from '~/ui_kit/translations/index.ts';
import type { AuthenticatorType } from '~/user/cloud/authenticator_type.ts';

/**
 * Functions and not plain strings, so that t runs when a name is asked for and not when the module
 * loads.
 */
const names: Readonly<Record<AuthenticatorType, () => string>> = {
  local: () => t('settings.menu.cloudLocal'),
  supabase: () => t('settings.menu.cloudSupabase'),
  velquistCloud: () => t('settings.menu.cloudVelquist'),
  velquistCloudSelfHost: () => t('settings.menu.cloudVelquistSelfHost'),
  velquistCloudDevelop: () => 'VelquistCloud Develop',
};

export const cloudTypeDisplayName = (type: AuthenticatorType): string => names[type]();
