import {
  type ClipboardEventHandler,
  type HTMLAttributes,
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  useImperativeHandle,
  useLayoutEffect,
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
import { emptyField } from '~/ui_kit/elements/open_text.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ifRead, type Unread, unread } from '../core/cells/cell_data.ts';
import { CellFrame, emptyText, isInRowDetail } from './cell_frame.tsx';
import type { EditableCellProps } from './cell_kind.ts';
import css from './cell_text_field.module.css';
import { textPlaceOf } from './ids_of_cell.ts';

interface CellTextFieldProps extends EditableCellProps {
  readonly text: string | Unread;
  /** The text as it is written in, where it shows with more signs. */
  readonly plainText?: string;
  readonly lines: 1 | 'any' | 'wrapped';
  readonly savesInPauses?: boolean;
  readonly inputMode?: HTMLAttributes<HTMLElement>['inputMode'];
  readonly onPaste?: ClipboardEventHandler<HTMLElement>;
  /** A class for texts that look otherwise. */
  readonly look?: string | undefined;
  /** Stands before the text. */
  readonly mark?: ReactNode;
}

type Input = HTMLInputElement & HTMLTextAreaElement;

/**
 * A cell whose text is edited in its place. A grid has hundreds of them, so there it is plain text until
 * someone edits it.
 */
export function CellTextField(props: CellTextFieldProps) {
  const { database, field, row, style, hasKeys = false, ref, text, look, mark } = props;
  const [isWriting, setWriting] = useState(false);
  const kept = useKeptWords(textPlaceOf(props));
  /** What was refused is there to be mended, also after it was scrolled away. */
  const isOpen = isWriting || kept?.isRefused === true;
  const input = useRef<Input>(null);
  useImperativeHandle(ref, () => ({
    async requestFocus({ typed } = {}) {
      if (text === unread || typed !== undefined) {
        // Whoever wrote now would write over a text that hasn't come yet. What they write waits for it.
        const endCall = callKeyboard(field.field.name, { typed, keepsTabs: hasKeys });
        const ids = { rowId: row.rowId, fieldId: field.field.id };
        if (text === unread && !(await database.cells.read(ids))) endCall();
        // They may also have gone on elsewhere.
        if (!isKeyboardCalled()) return;
      }
      // What was typed on the cell takes the place of its text, the rest goes behind it.
      flushSync(() => setWriting(typed === undefined));
      if (!input.current || (hasFocus(input) && isOpen)) return;
      input.current.focus();
      const end = input.current.value.length;
      input.current.setSelectionRange(end, end);
      input.current.scrollTop = input.current.scrollHeight;
    },
    stopWriting: () => setWriting(false),
  }));
  const className = classes(css.text, field.field.isPrimary && css.name, look);
  const hasField = isOpen || kept !== undefined || isInRowDetail(style);
  const isBlank = hasKeys && !isOpen;
  const shown = kept?.left ?? ifRead(text);
  return (
    <CellFrame style={style}>
      {mark}
      {(isBlank || !hasField) && shown && <span className={className}>{shown}</span>}
      {text !== unread && (hasKeys || hasField) && (
        <Field
          {...props}
          text={text}
          className={className}
          input={input}
          isBlank={isBlank}
          onWriting={setWriting}
        />
      )}
    </CellFrame>
  );
}

interface FieldProps extends CellTextFieldProps {
  readonly text: string;
  readonly className: string;
  readonly input: RefObject<Input | null>;
  /** Waits for the first letter, over the text that is still shown. */
  readonly isBlank: boolean;
  readonly onWriting: (isWriting: boolean) => void;
}

function Field(props: FieldProps) {
  const { database, field, row, style, text, lines, savesInPauses, inputMode, className, input } = props;
  const { isBlank, onWriting, plainText = text } = props;
  // A field of one line would drop the line breaks that were written elsewhere.
  const [hasLineBreaks] = useState(text.includes('\n'));
  const isSubmitted = useRef(false);
  // What is stored may change between the last letter and its saving.
  const stored = useRef<readonly string[]>([]);
  stored.current = [text, plainText];

  // The keys were there before the text.
  useLayoutEffect(() => {
    const waiting = input.current?.closest('td')?.querySelector<HTMLTextAreaElement>(`:focus[${emptyField}]`);
    if (waiting && !waiting.value) input.current?.focus({ preventScroll: true });
  }, [input]);

  const save: SaveDraft = async (typed, saving) => {
    const ids = { rowId: row.rowId, fieldId: field.field.id };
    const changed = typed.trim();
    if (stored.current.includes(changed) && database.cells.isSettled(ids)) return undefined;
    const saved = await database.cells.save(ids, changed, saving);
    // Whoever has ended a text that is refused goes on there at once, unless they are elsewhere.
    const isNear = isSubmitted.current && document.activeElement?.contains(input.current);
    if (saved.kind === 'failure' && isNear) input.current?.focus();
    return saved;
  };

  const shared = {
    'aria-label': field.field.name || t('grid.row.titlePlaceholder'),
    placeholder: isInRowDetail(style) ? t(emptyText(style)) : undefined,
    className: classes(className, isBlank && css.blank),
    [emptyField]: isBlank || undefined,
    isBlank,
    givesBack: style === 'desktopGrid',
    onTextChanged: () => onWriting(true),
    // There Enter leads on.
    ...(style === 'desktopGrid' && { enterKeyHint: 'next' as const }),
    ...keyboardFor(inputMode),
    // On a selected cell the grid has it.
    onPaste: isBlank ? undefined : props.onPaste,
    text,
    plainText,
    place: textPlaceOf(props),
    onSave: save,
    savesInPauses,
    // In a grid the cell around it has the focus then.
    onKeyDown: ({ key, nativeEvent }: KeyboardEvent) => {
      if (key === 'Escape' && !belongsToWord(nativeEvent) && isInRowDetail(style)) input.current?.blur();
    },
    onFocus: () => {
      isSubmitted.current = false;
      if (!isBlank) onWriting(true);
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
