/*
 * A plain text button that starts the saving of the damaged files and doesn't wait for its end.
 */
import { PlainTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { damagedFiles } from '../damaged_store.ts';

export const SaveDamagedButton = () => (
  <PlainTextButton
    text={t('start.saveDamaged')}
    fontWeight={500}
    fontColor="var(--accent-text)"
    padding="12px"
    onPressed={() => void damagedFiles.save()}
  />
);
