import { type HTMLAttributes, type ReactNode, useImperativeHandle, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { DraftTextField } from '~/ui_kit/draft_text_field/draft_text_field.tsx';
import { classes } from '~/ui_kit/elements/classes.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { CellFrame, isInRowDetail } from './cell_frame.tsx';
import type { EditableCellProps } from './cell_kind.ts';
import css from './cell_text_field.module.css';

interface CellTextFieldProps extends EditableCellProps {
  readonly text: string;
  readonly lines: 1 | 'any';
  readonly savesInPauses?: boolean;
  readonly inputMode?: HTMLAttributes<HTMLElement>['inputMode'];
  /** Stands before the text. */
  readonly mark?: ReactNode;
}

/**
 * A cell whose text is edited in its place. A grid has hundreds of them, so there it is plain text until
 * someone edits it.
 */
export function CellTextField(props: CellTextFieldProps) {
  const { database, field, row, style, ref, text, lines, savesInPauses, inputMode, mark } = props;
  const [isEditing, setEditing] = useState(false);
  const input = useRef<HTMLInputElement & HTMLTextAreaElement>(null);
  const saving = useRef<Promise<unknown>>(undefined);
  const hasFocus = () => document.activeElement === input.current;

  useImperativeHandle(ref, () => ({
    requestFocus() {
      flushSync(() => setEditing(true));
      if (hasFocus()) return;
      input.current?.focus();
      input.current?.setSelectionRange(text.length, text.length);
    },
  }));

  const save = (typed: string) => {
    const changed = typed.trim();
    if (changed === text && !saving.current) return;
    const saved = database.cells.save({ rowId: row.rowId, fieldId: field.field.id }, changed);
    saving.current = saved;
    return saved.then((result) => {
      if (saving.current === saved) saving.current = undefined;
      // What was refused can be mended as long as the field is open. Then the stored text shows again.
      return hasFocus() ? result : undefined;
    });
  };
  const leave = async () => {
    // Until the text is stored, the field is the only one that has it.
    await saving.current;
    if (!hasFocus()) setEditing(false);
  };

  const className = classes(css.text, field.field.isPrimary && css.name);
  const shared = {
    'aria-label': field.field.name || t('grid.row.titlePlaceholder'),
    className,
    inputMode,
    text,
    onSave: save,
    savesInPauses,
    onBlur: leave,
    placeholder: isInRowDetail(style) ? t('grid.row.textPlaceholder') : undefined,
  };
  return (
    <CellFrame style={style}>
      {mark}
      {!isEditing && !isInRowDetail(style) ? (
        text && <span className={className}>{text}</span>
      ) : lines === 'any' ? (
        <DraftTextField {...shared} ref={input} lines="any" />
      ) : (
        <DraftTextField {...shared} ref={input} onSubmitted={() => input.current?.blur()} />
      )}
    </CellFrame>
  );
}
