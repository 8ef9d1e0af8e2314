import { useCallback, useEffect, useSyncExternalStore } from 'react';
import { services } from '~/base/services.ts';
import type { FieldType } from '~proto/field_pb.ts';
import { type CellDataOf, cellValue, ifRead, type Unread, unread } from './cells/cell_data.ts';
import type { DatabaseController } from './database_controller.ts';
import type { FieldInfo } from './fields/field_info.ts';
import { openDatabasesKey } from './open_databases.ts';
import type { RowInfo } from './rows/row_info.ts';

interface CellInView {
  readonly database: DatabaseController;
  readonly field: FieldInfo;
  readonly row: RowInfo;
}

/** The database behind a grid, board or calendar, open for as long as the element is there. */
export function useDatabase(viewId: string): DatabaseController {
  const databases = services.get(openDatabasesKey);
  useEffect(() => databases.hold(viewId), [databases, viewId]);
  return databases.get(viewId);
}

/**
 * What a cell holds, for an element that shows fields of these types. Undefined for an empty cell that doesn't hold a
 * text, and unread until there is one. The element is drawn again only when this cell changes.
 */
export function useCellData<Type extends FieldType>(
  cell: CellInView | undefined,
  ...types: Type[]
): CellDataOf<Type> | undefined | Unread {
  const cells = cell?.database.cells;
  const rowId = cell?.row.rowId ?? '';
  const fieldId = cell?.field.field.id ?? '';
  const subscribe = useCallback(
    (listener: () => void) => cells?.subscribe({ rowId, fieldId }, listener) ?? (() => {}),
    [cells, rowId, fieldId],
  );
  return cellValue(
    useSyncExternalStore(subscribe, () => cells?.get({ rowId, fieldId }) ?? unread),
    types,
  );
}

/** The same for an element that only shows the cell, or whose changes hold for whatever is there. */
export const useShownCell = <Type extends FieldType>(
  cell: CellInView,
  ...types: Type[]
): CellDataOf<Type> | undefined => ifRead(useCellData(cell, ...types));
