import type { EditorState } from '~/editor/core/editor_state.ts';
import { tableOf } from '~/editor/formats/table_cells.ts';
import type { DocumentBlockType } from '../document_block_type.ts';
import { insertBlock } from '../insert_block.ts';
import { tableCommands } from './table_commands.ts';
import { putCells } from './table_edit.ts';
import { gridOf, tableWithRows } from './table_grid.ts';

/** A small table in the text. Its children are its cells, column by column. */
export const table: DocumentBlockType = {
  type: 'table',
  hasText: false,
  takesChildren: false,
  isFrame: true,
  validate: (node) => gridOf(node).isSound,
  grid: { rowsOf: (node) => gridOf(node).rows, withRows: tableWithRows, putCells },
  commands: tableCommands,
  tiles: [
    {
      label: 'editor.simpleTable',
      icon: '16x/m_add_block_table',
      keywords: ['table'],
      color: 'green',
      insert: insertTable,
    },
  ],
};

/** Two columns and two rows, to be written in at once. */
function insertTable(state: EditorState): void {
  const rows = [1, 2].map(() => [[], []]);
  const { attributes, children } = tableOf(rows)!;
  insertBlock(state, table, attributes, children);
}

export const tableCell: DocumentBlockType = {
  type: 'table/cell',
  hasText: false,
  takesChildren: true,
  isFrame: true,
  // One whose table can't be read still shows what is in it.
  validate: ({ parent, children }) => parent?.type === 'table' || children.length > 0,
};
