import {
  type ClipboardEventHandler,
  type FocusEvent,
  type HTMLAttributes,
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import type { CoreResult } from '~/bridge/dispatch.ts';
import { callKeyboard, isKeyboardCalled } from '~/platform/call_keyboard.ts';
import { refusedText } from '~/ui_kit/draft_text_field/draft.ts';
import { DraftTextField } from '~/ui_kit/draft_text_field/draft_text_field.tsx';
import { classes } from '~/ui_kit/elements/classes.ts';
import { emptyField } from '~/ui_kit/elements/open_text.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ifRead, type Unread, unread } from '../core/cells/cell_data.ts';
import { CellFrame, emptyText, isInRowDetail } from './cell_frame.tsx';
import type { EditableCellProps } from './cell_kind.ts';
import css from './cell_text_field.module.css';
import { textPlaceOf } from './ids_of_cell.ts';

interface CellTextFieldProps extends EditableCellProps {
  readonly text: string | Unread;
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
  /** now: somebody writes, or has to mend what was refused. What has been left is on its way to the store. */
  const [written, setWritten] = useState<'now' | { readonly left: string }>();
  const input = useRef<Input>(null);
  // What was refused, and scrolled away since, is there again.
  if (!written && isRefusedBefore(props)) setWritten('now');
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
      flushSync(() => setWritten(typed === undefined ? 'now' : undefined));
      if (!input.current || (hasFocus(input) && written === 'now')) return;
      input.current.focus();
      const end = input.current.value.length;
      input.current.setSelectionRange(end, end);
      input.current.scrollTop = input.current.scrollHeight;
    },
    stopWriting() {
      // The field has its last text by then.
      flushSync(() => {});
      setWritten({ left: input.current!.value });
    },
  }));
  const className = classes(css.text, field.field.isPrimary && css.name, look);
  const hasField = written !== undefined || isInRowDetail(style);
  const isBlank = hasKeys && written !== 'now';
  const shown = isBlank && written ? written.left : ifRead(text);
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
          onBegun={() => setWritten('now')}
          onLeft={(left) => setWritten({ left })}
          onStored={() => setWritten((now) => (now === 'now' ? now : undefined))}
          // Unless it has been mended elsewhere meanwhile.
          onRefused={() => setWritten((now) => now && 'now')}
        />
      )}
    </CellFrame>
  );
}

const isRefusedBefore = ({ text, savesInPauses, ...cell }: CellTextFieldProps) =>
  text !== unread && refusedText(textPlaceOf(cell), text, savesInPauses) !== undefined;

interface FieldProps extends CellTextFieldProps {
  readonly text: string;
  readonly className: string;
  readonly input: RefObject<Input | null>;
  /** Waits for the first letter, over the text that is still shown. */
  readonly isBlank: boolean;
  /** Somebody writes. */
  readonly onBegun: () => void;
  readonly onLeft: (text: string) => void;
  readonly onStored: () => void;
  readonly onRefused: () => void;
}

function Field(props: FieldProps) {
  const { database, field, row, style, text, lines, savesInPauses, inputMode, className, input } = props;
  const { isBlank, onBegun, onLeft, onStored, onRefused } = props;
  // A field of one line would drop the line breaks that were written elsewhere.
  const [hasLineBreaks] = useState(text.includes('\n'));
  const saving = useRef<Promise<CoreResult<void>>>(undefined);
  const [isRefused, setRefused] = useState(() => isRefusedBefore(props));
  const isSubmitted = useRef(false);
  // What is stored may change between the last letter and its saving.
  const stored = useRef(text);
  stored.current = text;

  const leaveMended = useEffectEvent(() => {
    if (!isRefused || hasFocus(input)) return;
    setRefused(false);
    onLeft(text);
    onStored();
  });
  const known = useRef(text);
  useEffect(() => {
    if (known.current === text) return;
    known.current = text;
    leaveMended();
  }, [text]);

  // The keys were there before the text.
  useLayoutEffect(() => {
    const waiting = input.current?.closest('td')?.querySelector<HTMLTextAreaElement>(`:focus[${emptyField}]`);
    if (waiting && !waiting.value) input.current?.focus({ preventScroll: true });
  }, [input]);

  const save = (typed: string, wasTold = false) => {
    const changed = typed.trim();
    if (changed === stored.current && !saving.current) {
      setRefused(false);
      if (hasFocus(input)) return;
      // Taken back from elsewhere.
      onLeft(changed);
      return onStored();
    }
    const saved = database.cells.save({ rowId: row.rowId, fieldId: field.field.id }, changed, { wasTold });
    saving.current = saved;
    return saved.then((result) => {
      if (saving.current === saved) saving.current = undefined;
      setRefused(result.kind === 'failure');
      return result;
    });
  };

  /** Once what was typed is stored, the cell shows it. What was refused stays in its field, to be mended. */
  const settle = async () => {
    const result = await saving.current;
    if (result?.kind === 'failure') onRefused();
    else onStored();
    return result;
  };
  const settleIfEntered = useEffectEvent(() => {
    if (isBlank && hasFocus(input)) void settle();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the writing has ended, and the focus stays
  useEffect(() => settleIfEntered(), [isBlank]);

  const shared = {
    'aria-label': field.field.name || t('grid.row.titlePlaceholder'),
    placeholder: isInRowDetail(style) ? t(emptyText(style)) : undefined,
    className: classes(className, isBlank && css.blank),
    [emptyField]: isBlank || undefined,
    isBlank,
    givesBack: style === 'desktopGrid',
    onTextChanged: isBlank ? onBegun : undefined,
    // There Enter leads on.
    ...(style === 'desktopGrid' && { enterKeyHint: 'next' as const }),
    inputMode,
    // On a selected cell the grid has it.
    onPaste: isBlank ? undefined : props.onPaste,
    text,
    place: textPlaceOf(props),
    onSave: save,
    savesInPauses,
    'aria-invalid': isRefused || undefined,
    // In a grid the cell around it has the focus then.
    onKeyDown: ({ key, nativeEvent }: KeyboardEvent) => {
      if (key === 'Escape' && !nativeEvent.isComposing && isInRowDetail(style)) input.current?.blur();
    },
    onFocus: () => {
      if (!isBlank) onBegun();
    },
    onBlur: async ({ currentTarget }: FocusEvent<Input>) => {
      const wasSubmitted = isSubmitted.current;
      isSubmitted.current = false;
      if (!isBlank) onLeft(currentTarget.value);
      const result = await settle();
      // At once if nobody has gone on elsewhere.
      const isNear = wasSubmitted && document.activeElement?.contains(input.current);
      if (result?.kind === 'failure' && isNear) input.current?.focus();
    },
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
