/*
 * Runs the list functions on three rows A, B and C and writes each result as a string of ids, so
 * that one comparison covers both content and order.
 */
import { create } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { InsertedRowPBSchema, RowMetaPBSchema } from '~proto/row_pb.ts';
import { deleteRows, insertRows, orderRows, rowOf } from './row_list.ts';

const rows = [...'ABC'].map((id) => rowOf(create(RowMetaPBSchema, { id })));
const at = (id: string, index?: number) => create(InsertedRowPBSchema, { rowMeta: { id }, index });
const ids = (list: typeof rows | ReturnType<typeof deleteRows>) => list.map(({ rowId }) => rowId).join('');

test('rows that a filter shows, hides or sorts', () => {
  expect(ids(deleteRows(rows, ['B', 'gone']))).toBe('AC');
  // D at 1 gives ADBC, E without an index goes to 0, and 99 lies past the end, so F comes last.
  expect(ids(insertRows(rows, [at('D', 1), at('E'), at('F', 99)]))).toBe('EADBCF');
  expect(ids(insertRows(rows, [at('A', 2)]))).toBe('BCA');
  expect(ids(orderRows(rows, ['C', 'gone', 'A', 'B']))).toBe('CAB');
});
