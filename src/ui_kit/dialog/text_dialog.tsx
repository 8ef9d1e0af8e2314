/*
 * Asks for a text in a dialog with a growing field. TextDialog keeps the edited text to itself
 * until Enter or the done button hands it to onClose, which is the close function of openDialog.
 * Cancel, Escape and a tap on the scrim all close without a value, so showTextDialog resolves with
 * undefined for each of them. An emptied field that is confirmed gives an empty string instead, so
 * callers must tell the two apart.
 */
import { useEffect, useRef, useState } from 'react';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { GrowingTextArea } from '../elements/growing_text_area.tsx';
import { StyledText } from '../elements/styled_text.tsx';
import { TapArea } from '../elements/tap_area.tsx';
import { t } from '../translations/index.ts';
import css from './dialog.module.css';
import { openDialog } from './open_dialog.tsx';

interface TextDialogProps {
  title: string;
  text: string;
  hint: string;
}

function TextDialog({ title, text, hint, onClose }: TextDialogProps & { onClose: (text?: string) => void }) {
  // The given text is only the starting value; a later change of the prop wouldn't reach the
  // field.
  const [edited, setEdited] = useState(text);
  const field = useRef<HTMLTextAreaElement>(null);
  // Runs once, after the field is in the document. With every render it would throw the caret back
  // to the end while somebody types.
  useEffect(() => {
    const { value } = field.current!;
    // The dialog is still on its way in.
    field.current!.focus({ preventScroll: true });
    // Start and end are the same, so nothing is selected and typing adds to the text: with 資料 the
    // caret stands at 2.
    field.current!.setSelectionRange(value.length, value.length);
  }, []);
  return (
    <div className={css.mobile}>
      <div className={css.source}>
        <StyledText
          as="h2"
          fontSize={16}
          fontWeight={500}
          maxLines={2}
          textAlign="center"
          color="var(--text-strong)"
        >
          {title}
        </StyledText>
        <GrowingTextArea
          ref={field}
          className={css.field}
          value={edited}
          placeholder={hint}
          aria-label={title}
          autoCapitalize="none"
          autoCorrect="off"
          spellCheck={false}
          enterKeyHint="done"
          onChange={(event) => setEdited(event.target.value)}
          onKeyDown={(event) => {
            // With shift it begins a new line. The enter that ends a composed word belongs to the word.
            if (event.key !== 'Enter' || event.shiftKey || belongsToWord(event.nativeEvent)) return;
            // Otherwise the textarea would also put a line break into the text.
            event.preventDefault();
            onClose(edited);
          }}
        />
      </div>
      <div className={css.choices}>
        <TapArea className={css.choice} onTap={() => onClose()}>
          <StyledText fontSize={15}>{t('button.cancel')}</StyledText>
        </TapArea>
        <TapArea className={css.choice} onTap={() => onClose(edited)}>
          <StyledText fontSize={15} fontWeight={600} color="var(--accent-text)">
            {t('button.done')}
          </StyledText>
        </TapArea>
      </div>
    </div>
  );
}

/** Lets people write a text for machines, such as a formula. Undefined when it is to stay as it was. */
export const showTextDialog = (dialog: TextDialogProps): Promise<string | undefined> =>
  openDialog<string>((close) => <TextDialog {...dialog} onClose={close} />, { label: dialog.title });
