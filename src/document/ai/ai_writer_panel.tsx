/*
 * Runs a small cycle around one `WrittenAnswer`: a prompt goes to `ask`, what comes back is
 * written into the document, and people then keep it, ask anew or take it back. The buttons follow
 * from `isComing` and `isThere`, the first tested before the second. While the panel is unused, a
 * caret put into the text closes it, and later so does the loss of an answer that was there. Keep,
 * discard and cancel close through `closeAt`, which hands the caret back to the text.
 */
import { useEffect, useRef, useState } from 'react';
import type { Node } from '~/editor/core/node.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { useEditorState } from '~/editor/services/editor_context.ts';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { GrowingTextArea } from '~/ui_kit/elements/growing_text_area.tsx';
import { ProgressRing } from '~/ui_kit/elements/progress_ring.tsx';
import { useCloseGuard } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { useEditorFact } from '../toolbar/use_editor_fact.ts';
import css from './ai_panel.module.css';
import { AIButton, AIPanel } from './ai_panel.tsx';
import { useAnswer } from './use_answer.ts';
import { WrittenAnswer } from './written_answer.ts';

interface AIWriterPanelProps {
  /** Where the answer goes. */
  line: Node;
  onClose: () => void;
}

/** Takes a prompt, writes the answer into the document, and lets people keep it, or not. */
export function AIWriterPanel({ line, onClose }: AIWriterPanelProps) {
  const state = useEditorState();
  // The initializer counts for the first render alone, so one `WrittenAnswer` serves the whole
  // life of the panel, and a later `line` doesn't reach it.
  const [answer] = useState(() => new WrittenAnswer(state, line));
  const [prompt, setPrompt] = useState('');
  const { text, isComing, failure, ask, stop } = useAnswer();
  const isThere = useEditorFact(state, () => answer.isThere);
  const field = useRef<HTMLTextAreaElement>(null);

  // Stands before the effect that subscribes: the selection is already null when the listening
  // begins, so a caret set later is what closes the panel.
  useEffect(() => {
    field.current!.focus({ preventScroll: true });
    state.selection = null;
  }, [state]);

  const isUnused = !prompt && !isThere && !isComing;
  useEffect(() => {
    // Closes the unused panel, which hides text, when somebody puts the caret into the text.
    if (isUnused) return state.selectionNotifier.subscribe(() => state.selection && onClose());
  }, [state, isUnused, onClose]);

  const wasThere = useRef(false);
  useEffect(() => {
    // An undo has taken it back.
    if (wasThere.current && !isThere) onClose();
    // Set after the comparison, which needs the value of the run before. It starts as false, so
    // the panel doesn't close before its first answer.
    wasThere.current = isThere;
  }, [isThere, onClose]);

  const write = (question: string) => void ask([question], (written) => answer.write(written));
  // `field` is set whenever this runs, because the generate button and the text area are shown
  // under the same condition.
  const generate = () => {
    if (prompt.trim()) write(prompt);
    else field.current!.focus();
  };
  // The question repeats answer and prompt, as `ask` is given nothing else of the earlier
  // exchange. The panel holds the prompt, so it outlives its text area.
  const rewrite = () =>
    write(
      `I am not satisfied with your previous response (${answer.text}) to the query (${prompt}). Please provide an alternative response.`,
    );
  /** The writing goes on there, unless it already does elsewhere. */
  const closeAt = (node: Node | null | undefined) => {
    onClose();
    if (!node || state.selection) return;
    void state.updateSelectionWithReason(caretAt(node.path, node.delta?.length), { reason: 'uiEvent' });
  };
  const keep = () => closeAt(answer.replaced.at(-1));
  // The node is looked up after the discard, in the document as it then stands.
  const discard = () => {
    const place = answer.discard();
    closeAt(place ? state.getNodeAtPath(place) : answer.line);
  };
  // While a request runs, this only stops it, and the panel stays open.
  const cancel = () => (isComing ? stop() : closeAt(answer.line));

  // An answer that is there needs no question, as it stands in the document already. Nor does a
  // prompt of two blanks, though `isUnused` is false for it.
  useCloseGuard(() => {
    if (!isComing && (isThere || !prompt.trim())) return true;
    return showMobileConfirmDialog({
      caption: t(isComing ? 'document.plugins.discardResponse' : 'document.ai.discardPrompt'),
      confirmLabel: t('button.discard'),
      confirmColor: 'var(--danger)',
    });
  });

  const buttons = isComing ? (
    <>
      <AIButton label={t('button.cancel')} onTap={cancel} />
      <ProgressRing size={20} stroke={2} />
    </>
  ) : isThere ? (
    <>
      <AIButton label={t('button.keep')} isPrimary onTap={keep} />
      <AIButton label={t('document.plugins.autoGeneratorRewrite')} onTap={rewrite} />
      <AIButton label={t('button.discard')} onTap={discard} />
    </>
  ) : (
    <>
      <AIButton label={t('button.generate')} isPrimary onTap={generate} />
      <AIButton label={t('button.cancel')} onTap={cancel} />
    </>
  );
  return (
    <AIPanel
      title={t('document.plugins.autoGeneratorTitleName')}
      blocks={() =>
        answer.replaced.length > 0 ? answer.replaced : [answer.line ?? state.document.root.children.at(-1)!]
      }
      preview={isComing ? { text, isBelow: answer.replaced.length === 0 } : undefined}
      failure={failure}
      buttons={buttons}
      onEscape={isThere && !isComing ? keep : cancel}
    >
      {!isThere && !isComing && (
        <GrowingTextArea
          ref={field}
          className={css.field}
          value={prompt}
          placeholder={t('document.plugins.autoGeneratorHintText')}
          aria-label={t('document.plugins.autoGeneratorHintText')}
          enterKeyHint="send"
          onChange={(event) => setPrompt(event.target.value)}
          onKeyDown={(event) => {
            // With shift it begins a new line. The enter that ends a composed word belongs to the word.
            if (event.key !== 'Enter' || event.shiftKey || belongsToWord(event.nativeEvent)) return;
            // Otherwise the enter would also put a new line into the prompt.
            event.preventDefault();
            generate();
          }}
        />
      )}
    </AIPanel>
  );
}
