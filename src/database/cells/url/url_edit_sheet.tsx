/*
 * Edits a URL cell in a sheet with a single draft field. The field is mounted only once the cell
 * has been read, so no draft starts from a text that isn't known yet. What is typed is trimmed and
 * saved through the database's cells, and submitting closes the sheet.
 */
import { useLayoutEffect, useRef } from 'react';
import { DraftTextField } from '~/ui_kit/draft_text_field/draft_text_field.tsx';
import { keyboardFor } from '~/ui_kit/elements/keyboard_for.ts';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import { unread } from '../../core/cells/cell_data.ts';
import { useCellData } from '../../core/use_database.ts';
import type { CellProps } from '../cell_kind.ts';
import { textPlaceOf } from '../ids_of_cell.ts';
import { pasteAddress } from './paste_address.ts';
import css from './url_edit_sheet.module.css';

function URLEditSheet({ cell, close }: { cell: CellProps; close: () => void }) {
  const { database, row, field } = cell;
  const ids = { rowId: row.rowId, fieldId: field.field.id };
  const link = useCellData(cell, FieldType.URL);
  const input = useRef<HTMLInputElement>(null);
  const isRead = link !== unread;
  // The input exists only from the render in which isRead becomes true, so the focus waits for
  // that. Later changes of the link don't run this again and can't pull the focus back.
  useLayoutEffect(() => {
    if (isRead) input.current!.focus({ preventScroll: true });
  }, [isRead]);
  return (
    <div className={css.place}>
      {isRead && (
        <DraftTextField
          ref={input}
          className={css.field}
          aria-label={field.field.name}
          placeholder={t('document.inlineLink.url.placeholder')}
          {...keyboardFor('url')}
          onPaste={pasteAddress}
          text={link?.content ?? ''}
          place={textPlaceOf(cell)}
          onSave={(typed, saving) => database.cells.save(ids, typed.trim(), saving)}
          onSubmitted={close}
        />
      )}
    </div>
  );
}

export const openURLEditSheet = (cell: CellProps): Promise<void> =>
  openSheet((close) => <URLEditSheet cell={cell} close={close} />, {
    title: t('board.mobile.editURL'),
    withDragHandle: true,
    withHeader: true,
    withCloseButton: true,
    withDivider: false,
    backgroundColor: 'var(--raised)',
  });
