import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { SelectOptionColorPB } from '~proto/type_option_pb.ts';
import { createTable, type NewTable } from '../database/database_contents.ts';
import { createDocument, type NewBlock } from '../document/document_contents.ts';
import type { Context } from '../engine/context.ts';
import { newId } from '../engine/ids.ts';
import { lastPlace } from './places.ts';
import { addRecent } from './recents.ts';
import { insertView } from './views.ts';

const block = (type: string, text: string, more: object = {}): NewBlock => ({
  type,
  data: { ...more, delta: text ? [{ insert: text }] : [] },
});

const gettingStarted = [
  block('heading', 'Welcome', { level: 1 }),
  block('paragraph', 'Everything you write stays on this device.'),
  block('todo_list', 'Tap here and type', { checked: false }),
  block('todo_list', 'Tick this off', { checked: false }),
  block('todo_list', 'Add a page', { checked: false }),
  block('paragraph', ''),
];

const packingList: NewTable = {
  fields: [
    { name: 'Name', fieldType: FieldType.RichText },
    { name: 'Packed', fieldType: FieldType.Checkbox },
    {
      name: 'Goes into',
      fieldType: FieldType.SingleSelect,
      options: [
        { name: 'Backpack', color: SelectOptionColorPB.Yellow },
        { name: 'Suitcase', color: SelectOptionColorPB.Aqua },
        { name: 'Wash bag', color: SelectOptionColorPB.LightPink },
      ],
    },
  ],
  rows: [
    ['Tickets', 'Yes', 'Backpack'],
    ['Good book', 'Yes', 'Backpack'],
    ['Warm socks', '', 'Suitcase'],
    ['Rain jacket', '', 'Suitcase'],
    ['Toothbrush', '', 'Wash bag'],
  ],
};

/** The pages that greet a new user: one to write on, and a table inside it. Both count as opened. */
export function createFirstPages(context: Context, workspaceId: string): void {
  const add = (parentId: string, name: string, icon: string, layout: ViewLayoutPB) => {
    const place = lastPlace(context.store, parentId);
    return insertView(context, { id: newId(), workspaceId, parentId, place, name, icon, layout }).id;
  };
  const first = add(workspaceId, 'Getting started', '👋', ViewLayoutPB.Document);
  createDocument(context, first, gettingStarted);
  const table = add(first, 'Packing list', '🎒', ViewLayoutPB.Grid);
  createTable(context, table, packingList);
  for (const id of [table, first]) addRecent(context.store, id);
}
