import {
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { callKeyboard, isKeyboardCalled } from '~/platform/call_keyboard.ts';
import type { SaveDraft } from '~/ui_kit/draft_text_field/draft.ts';
import { DraftTextField } from '~/ui_kit/draft_text_field/draft_text_field.tsx';
import { useKeptWords } from '~/ui_kit/draft_text_field/use_draft.ts';
import { classes } from '~/ui_kit/elements/classes.ts';
import { keyboardFor } from '~/ui_kit/elements/keyboard_for.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ifRead, type Unread, unread } from '../core/cells/cell_data.ts';
import { CellFrame, emptyText, isInRowDetail } from './cell_frame.tsx';
import type { EditableCellProps, WrittenText } from './cell_kind.ts';
import css from './cell_text_field.module.css';
import { idsOf, textPlaceOf } from './ids_of_cell.ts';
import { saveText } from './save_text.ts';
import { TypedWords } from './typed_words.tsx';

interface CellTextFieldProps extends EditableCellProps {
  readonly text: string | Unread;
  readonly written: WrittenText;
  readonly lines: 1 | 'any' | 'wrapped';
  /** A class for texts that look otherwise. */
  readonly look?: string | undefined;
  /** Stands before the text. */
  readonly mark?: ReactNode;
}

type Input = HTMLInputElement & HTMLTextAreaElement;

/** A cell whose text is edited in its place. In a wide grid the table's own field does that, and the cell only shows it. */
export function CellTextField(props: CellTextFieldProps) {
  const { style, field, text, look, mark } = props;
  const className = classes(css.text, field.field.isPrimary && css.name, look);
  if (style !== 'desktopGrid') return <OwnField {...props} className={className} />;
  return (
    <CellFrame style={style}>
      {mark}
      <TypedWords cell={props} className={className}>
        {ifRead(text) && <span className={className}>{ifRead(text)}</span>}
      </TypedWords>
    </CellFrame>
  );
}

/** A phone's grid has hundreds of them, so there it is plain text until it is edited. */
function OwnField(props: CellTextFieldProps & { readonly className: string }) {
  const { database, field, style, ref, text, mark, className } = props;
  const [isWriting, setWriting] = useState(false);
  const kept = useKeptWords(textPlaceOf(props));
  /** What was refused is there to be mended, also after it was scrolled away. */
  const isOpen = isWriting || kept?.isRefused === true;
  const input = useRef<Input>(null);
  useImperativeHandle(ref, () => ({
    async requestFocus() {
      if (text === unread) {
        // Whoever wrote now would write over a text that hasn't come yet. What they write waits for it.
        const endCall = callKeyboard(field.field.name);
        if (!(await database.cells.read(idsOf(props)))) endCall();
        // They may also have gone on elsewhere.
        if (!isKeyboardCalled()) return;
      }
      flushSync(() => setWriting(true));
      if (!input.current || (hasFocus(input) && isOpen)) return;
      input.current.focus();
      const end = input.current.value.length;
      input.current.setSelectionRange(end, end);
      input.current.scrollTop = input.current.scrollHeight;
    },
  }));
  const hasField = isOpen || kept !== undefined || isInRowDetail(style);
  const shown = kept?.left ?? ifRead(text);
  return (
    <CellFrame style={style}>
      {mark}
      {!hasField && shown && <span className={className}>{shown}</span>}
      {text !== unread && hasField && <Field {...props} text={text} input={input} onWriting={setWriting} />}
    </CellFrame>
  );
}

interface FieldProps extends CellTextFieldProps {
  readonly text: string;
  readonly className: string;
  readonly input: RefObject<Input | null>;
  readonly onWriting: (isWriting: boolean) => void;
}

function Field(props: FieldProps) {
  const { field, style, text, lines, written, className, input, onWriting } = props;
  const { savesInPauses, inputMode, onPaste } = written;
  // A field of one line would drop the line breaks that were written elsewhere.
  const [hasLineBreaks] = useState(text.includes('\n'));
  const isSubmitted = useRef(false);
  const save: SaveDraft = async (typed, saving) => {
    const saved = await saveText(props, typed, saving);
    // Whoever has ended a text that is refused goes on there at once, unless they are elsewhere.
    const isNear = isSubmitted.current && document.activeElement?.contains(input.current);
    if (saved?.kind === 'failure' && isNear) input.current?.focus();
    return saved;
  };

  const shared = {
    'aria-label': field.field.name || t('grid.row.titlePlaceholder'),
    placeholder: isInRowDetail(style) ? t(emptyText(style)) : undefined,
    className,
    ...keyboardFor(inputMode),
    onPaste,
    text,
    plainText: written.plain?.(text),
    place: textPlaceOf(props),
    onSave: save,
    savesInPauses,
    // In a grid the cell around it has the focus then.
    onKeyDown: ({ key, nativeEvent }: KeyboardEvent) => {
      if (key === 'Escape' && !belongsToWord(nativeEvent) && isInRowDetail(style)) input.current?.blur();
    },
    onFocus: () => {
      isSubmitted.current = false;
      onWriting(true);
    },
    onBlur: () => onWriting(false),
  };
  if (lines === 'any' || hasLineBreaks) return <DraftTextField {...shared} ref={input} lines="any" />;
  // In a wide window keys go on from here; on a phone its keyboard goes.
  const onSubmitted = () => {
    if (style === 'desktopRowDetail') return;
    isSubmitted.current = true;
    input.current?.blur();
  };
  return lines === 'wrapped' ? (
    <DraftTextField {...shared} ref={input} lines="wrapped" onSubmitted={onSubmitted} />
  ) : (
    <DraftTextField {...shared} ref={input} onSubmitted={onSubmitted} />
  );
}

const hasFocus = (input: RefObject<Input | null>) =>
  input.current !== null && document.activeElement === input.current;
