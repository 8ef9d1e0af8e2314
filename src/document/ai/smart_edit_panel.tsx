/*
 * Asks an AI to rework the selected words and shows the answer as it grows. The words are read
 * once when the panel opens, and the request goes out right after. Text, progress and failure come
 * back through `useAnswer`, and the buttons depend on them. Until a button hands the text to
 * `replaceSelectedWords` or `insertBelowSelection`, the answer lives in this panel alone.
 */
import { useEffect, useRef, useState } from 'react';
import { useEditorState } from '~/editor/services/editor_context.ts';
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { ProgressRing } from '~/ui_kit/elements/progress_ring.tsx';
import { useCloseGuard } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import css from './ai_panel.module.css';
import { AIButton, AIPanel } from './ai_panel.tsx';
import { insertBelowSelection, replaceSelectedWords, selectedWords } from './smart_edit.ts';
import { type SmartEditAction, smartEditActions } from './smart_edit_actions.ts';
import { useAnswer } from './use_answer.ts';

interface SmartEditPanelProps {
  action: SmartEditAction;
  onClose: () => void;
}

/** Shows what an AI makes of the selected words. They change only when the person says so. */
export function SmartEditPanel({ action, onClose }: SmartEditPanelProps) {
  const state = useEditorState();
  const [words] = useState(() => selectedWords(state));
  const { text, isComing, failure, ask } = useAnswer();
  const { label, prompts } = smartEditActions[action];
  // The ref keeps the function of the first render, so a rewrite asks with the same words and
  // prompts as the first request. `ask` ends a request that is still running.
  const start = useRef(() => void ask(prompts(words.map((part) => part.text))));
  const result = useRef<HTMLDivElement>(null);
  // Runs after mounting, when `result.current` is set. `preventScroll` keeps the page where it is
  // while the focus moves.
  useEffect(() => {
    start.current();
    result.current!.focus({ preventScroll: true });
  }, []);

  // Without text there is nothing to lose, so this is true at once and no dialog opens.
  const mayDiscard = async () =>
    !text ||
    (await showMobileConfirmDialog({
      caption: t('document.plugins.discardResponse'),
      confirmLabel: t('button.discard'),
      confirmColor: 'var(--danger)',
    }));
  const leave = async () => {
    if (await mayDiscard()) onClose();
  };
  useCloseGuard(mayDiscard);

  const closeWith = (change: typeof insertBelowSelection) => () => {
    change(state, text);
    onClose();
  };
  // A failed answer counts too if some text has come: after "one" and then an error, inserting
  // below is possible, replacing isn't.
  const isHere = !isComing && text !== '';
  return (
    <AIPanel
      title={`${t('document.plugins.openAI')}: ${t(label)}`}
      blocks={() => words.map(({ node }) => node)}
      failure={failure}
      buttons={
        <>
          <AIButton label={t('document.plugins.autoGeneratorRewrite')} onTap={start.current} />
          <AIButton
            label={t('button.replace')}
            isPrimary
            // Half an answer must not take the place of a whole text.
            onTap={isHere && !failure ? closeWith(replaceSelectedWords) : undefined}
          />
          <AIButton
            label={t('button.insertBelow')}
            onTap={isHere ? closeWith(insertBelowSelection) : undefined}
          />
          <AIButton label={t('button.cancel')} onTap={onClose} />
        </>
      }
      onEscape={() => void leave()}
      onTapOutside={() => void leave()}
    >
      <div
        ref={result}
        className={css.result}
        tabIndex={-1}
        dir="auto"
        aria-live="polite"
        aria-busy={isComing}
      >
        {text || (isComing && <ProgressRing size={20} stroke={2} />)}
      </div>
    </AIPanel>
  );
}
