/*
 * Runs the export of the logs on a tap and shows the words it resolves to below the button, with
 * no dialog or message bar needed.
 */
import { useState } from 'react';
import { exportLogFiles } from '~/settings/export_log_files.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { PlainTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { t } from '~/ui_kit/translations/index.ts';

/** Works also when nothing else does, so it says itself how it went. */
export function ExportLogButton() {
  const [outcome, setOutcome] = useState<string>();
  // Until the first export ends, the outcome is undefined and no status is drawn. A later one
  // replaces the words of the one before.
  const exportLog = async () => setOutcome(await exportLogFiles());
  return (
    <>
      <PlainTextButton
        text={t('workspace.errorActions.exportLogFiles')}
        fontWeight={500}
        fontColor="var(--accent-text)"
        padding="12px"
        onPressed={exportLog}
      />
      {outcome && (
        <div role="status">
          <StyledText textAlign="center" color="var(--text-2)" maxLines={4}>
            {outcome}
          </StyledText>
        </div>
      )}
    </>
  );
}
