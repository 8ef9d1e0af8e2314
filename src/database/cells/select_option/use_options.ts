/*
 * Gives the editors a live list of the options of a cell's field, read from the database's store.
 */
import { useMemo } from 'react';
import { useStore } from '~/base/react.ts';
import { readTypeOption } from '~/bridge/protocol/type_options.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';
import type { CellProps } from '../cell_kind.ts';

/** All options of the cell's field, as they are at present. */
export function useOptions({ database, field: opened }: CellProps): readonly SelectOptionPB[] {
  const { id } = opened.field;
  // If the store no longer has the field, the one the editor was opened with is used.
  const { field } = useStore(database, ({ fields }) => fields.find(({ field }) => field.id === id)) ?? opened;
  // The array stays the same until the field object changes.
  return useMemo(
    () => readTypeOption(field, FieldType.SingleSelect, FieldType.MultiSelect)?.options ?? [],
    [field],
  );
}
