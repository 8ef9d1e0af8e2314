/*
 * Asks the browser for lasting storage and, where that is refused and pages are deleted after some
 * days, opens a sheet on how to install the app. A browser that passes the question on to the
 * person is asked only after something was written; the others are asked at each call. Both ways
 * share one stored mark, which isFirstTime reads and sets, so that the question or the advice
 * comes only once.
 */
import { services } from '~/base/services.ts';
import { keyValueStorageKey } from '~/platform/key_value_storage.ts';
import {
  asksPersonToKeep,
  forgetsAfterDays,
  hasHomeScreen,
  keepStorage,
} from '~/platform/persistent_storage.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { RoundedTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './keep_pages.module.css';
import { isSomebodyWriting, whenWordsAreWritten } from './when_words_are_written.ts';

/** What is stored once the person was asked, or told. */
const saidKey = 'kStorageSaid';

/** Has the browser keep the pages, with one question at most, and says once where it won't. */
export async function keepPages(): Promise<void> {
  if (asksPersonToKeep()) {
    // Not before there is something of their own to lose.
    await whenWordsAreWritten();
    // The mark is looked at after the wait, since looking also sets it: somebody who leaves
    // without having written would otherwise count as asked. It is set before the question, so a
    // refusal doesn't bring the question back at the next call.
    if (await isFirstTime()) await keepStorage();
  } else if (!(await keepStorage()) && forgetsAfterDays()) {
    // Whoever has been quicker isn't interrupted.
    if (isSomebodyWriting()) await whenWordsAreWritten();
    if (await isFirstTime()) await openInstallAdvice();
  }
}

/**
 * Tells whether the mark was missing, and sets it in the same update. Asking uses up the one time,
 * so call it right before what it guards. With nothing stored, said is undefined and the result is
 * true; the next call finds 'true' and returns false.
 */
async function isFirstTime(): Promise<boolean> {
  let wasSaid = false;
  await services.get(keyValueStorageKey).update(saidKey, (said) => {
    wasSaid = said !== undefined;
    return 'true';
  });
  return !wasSaid;
}

/**
 * The promise of the sheet is handed on, so keepPages can await it.
 */
const openInstallAdvice = () =>
  openSheet((close) => <InstallAdvice onRead={() => close()} />, {
    title: t('install.title'),
    withDragHandle: true,
    withHeader: true,
    withDivider: false,
  });

function InstallAdvice({ onRead }: { onRead: () => void }) {
  // Besides the first icon, this picks the translations: 'dock' leads to install.dock.why,
  // install.dock.first and install.dock.second, so both places need all three.
  const place = hasHomeScreen() ? 'homeScreen' : 'dock';
  return (
    <div className={css.advice}>
      <StyledText as="p" fontSize={16} lineHeight={24} maxLines={Infinity}>
        {t(`install.${place}.why`)}
      </StyledText>
      <ol className={css.steps}>
        <li>
          <SvgIcon icon={place === 'dock' ? '24x/m_menu' : '24x/m_share'} color="var(--accent-icon)" />
          <StyledText fontSize={16} lineHeight={24} maxLines={Infinity}>
            {t(`install.${place}.first`)}
          </StyledText>
        </li>
        <li>
          <SvgIcon icon="24x/m_add_square" color="var(--accent-icon)" />
          <StyledText fontSize={16} lineHeight={24} maxLines={Infinity}>
            {t(`install.${place}.second`)}
          </StyledText>
        </li>
      </ol>
      <StyledText as="p" fontSize={14} lineHeight={20} maxLines={Infinity} color="var(--text-2)">
        {t('install.notMoved')}
      </StyledText>
      <RoundedTextButton title={t('button.ok')} height={48} radius={12} onPressed={onRead} />
    </div>
  );
}
