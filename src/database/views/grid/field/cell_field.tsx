import { type Ref, useEffectEvent, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { useKeptWords } from '~/ui_kit/draft_text_field/use_draft.ts';
import { classes } from '~/ui_kit/elements/classes.ts';
import { keyboardFor } from '~/ui_kit/elements/keyboard_for.ts';
import { useClosingWork } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { textOfData } from '../../../cells/cell_contents.ts';
import type { CellProps } from '../../../cells/cell_kind.ts';
import { cellKinds } from '../../../cells/cell_kinds.ts';
import { textPlaceOf } from '../../../cells/ids_of_cell.ts';
import { RowEmoji } from '../../../cells/text/text_cell.tsx';
import { unread } from '../../../core/cells/cell_data.ts';
import { useCellData } from '../../../core/use_database.ts';
import css from './cell_field.module.css';
import { CellWriting, type WrittenCell } from './cell_writing.ts';
import { HandingField } from './handing_field.tsx';
import { KeyField, type KeyFieldHandle } from './key_field.tsx';

interface CellFieldProps {
  readonly cell: CellProps;
  readonly ref: Ref<CellFieldHandle>;
  /** Gets what is typed in a cell that is edited elsewhere. */
  readonly onTyped: (text: string) => void;
  /** Gets a word that was still being composed when such a cell was left. */
  readonly onLeft: (word: string) => void;
}

/** For cells that are written in their place. */
export interface CellFieldHandle {
  /** Begins to edit the text. */
  readonly open: () => void;
  /** Ends the writing. The field keeps the focus. */
  readonly close: () => void;
  /** The same, and restores the text that was there before. */
  readonly giveBack: () => void;
}

/** The text field of the selected cell. It is there as long as the cell is selected. */
export function CellField({ cell, ref, onTyped, onLeft }: CellFieldProps) {
  const { fieldType, name } = cell.field.field;
  const { written, hasBox, Editable } = cellKinds[fieldType];
  const value = useCellData(cell, fieldType);
  const kept = useKeptWords(textPlaceOf(cell));
  const text = value === unread ? '' : textOfData({ fieldType, value }, cell.field);
  const [first] = useState(text);
  // A change is announced by the tick itself.
  const tick = text === first ? t(text === 'Yes' ? 'board.column.ticked' : 'board.column.unticked') : '';
  if (written) {
    return (
      <WrittenField
        ref={ref}
        cell={{ ...cell, written }}
        words={kept?.left ?? (hasBox ? tick : (written.plain?.(text) ?? text))}
        isRefused={kept?.isRefused === true}
      />
    );
  }
  return (
    <HandingField
      label={name}
      words={kept?.left ?? text}
      isReadOnly={!Editable}
      onTyped={onTyped}
      onLeft={onLeft}
    />
  );
}

interface WrittenFieldProps {
  readonly cell: WrittenCell;
  readonly words: string;
  readonly isRefused: boolean;
  readonly ref: Ref<CellFieldHandle>;
}

function WrittenField({ cell, words, isRefused, ref }: WrittenFieldProps) {
  const { name, isPrimary } = cell.field.field;
  const { inputMode, onPaste } = cell.written;
  const field = useRef<KeyFieldHandle>(null);
  const writing = useRef<CellWriting>(undefined);
  const end = (how: 'leave' | 'giveBack') => {
    const { current } = writing;
    writing.current = undefined;
    current?.[how]();
  };
  const close = (how: 'leave' | 'giveBack') => {
    end(how);
    field.current?.close();
  };
  useImperativeHandle(ref, () => ({
    open: () => {
      if (writing.current) return;
      writing.current = new CellWriting(cell, true);
      field.current?.open();
    },
    close: () => close('leave'),
    giveBack: () => close('giveBack'),
  }));

  const follow = () => {
    const text = field.current?.text;
    const shown = text && writing.current?.follow();
    if (shown !== undefined) text!.setRangeText(shown, 0, text!.value.length, 'end');
  };
  useLayoutEffect(follow);
  const leave = useEffectEvent(() => end('leave'));
  useLayoutEffect(() => () => leave(), []);
  useClosingWork(async () => writing.current?.flush());

  return (
    <KeyField
      ref={field}
      aria-label={name || t('grid.row.titlePlaceholder')}
      aria-invalid={isRefused || undefined}
      className={classes(isPrimary && css.name)}
      {...keyboardFor(inputMode)}
      words={words}
      mark={<RowEmoji {...cell} />}
      onPaste={onPaste}
      onTyped={(text, isComposing) => {
        writing.current ??= new CellWriting(cell, false);
        const stays = writing.current.write(text, isComposing);
        if (!stays) writing.current = undefined;
        // While a word was composed, new texts of the cell had to wait.
        if (!isComposing) follow();
        return stays;
      }}
      onBlur={({ target }) => {
        // When the whole window loses the focus, the field stays the active element.
        if (document.activeElement !== target) close('leave');
      }}
    />
  );
}
