/*
 * Creates the pages that a new user finds, with their texts taken through `say`. The contents are
 * first described as plain blocks, fields and rows; createFirstPages then inserts each view and
 * stores its contents under the same id.
 */
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { SelectOptionColorPB } from '~proto/type_option_pb.ts';
import { createTable, type NewTable } from '../database/database_contents.ts';
import { createDocument, type NewBlock } from '../document/document_contents.ts';
import type { Context } from '../engine/context.ts';
import { newId } from '../engine/ids.ts';
import { type Say, speaker } from '../texts/texts.ts';
import { lastPlace } from './places.ts';
import { addRecent } from './recents.ts';
import { insertView } from './views.ts';

/**
 * An empty text gives an empty delta, not an insert of nothing.
 */
const block = (type: string, text: string, more: object = {}): NewBlock => ({
  type,
  data: { ...more, delta: text ? [{ insert: text }] : [] },
});

const gettingStarted = (say: Say): NewBlock[] => [
  block('heading', say('Welcome'), { level: 1 }),
  block('paragraph', say('Everything you write stays on this device.')),
  block('todo_list', say('Tap here and type'), { checked: false }),
  block('todo_list', say('Tick this off'), { checked: false }),
  block('todo_list', say('Add a page'), { checked: false }),
  block('paragraph', ''),
];

/**
 * The cells of a row follow the order of `fields`. A select cell names its option through the same
 * `say` key, so both texts agree in every language; a key changed in one place has to change in
 * the other.
 */
const packingList = (say: Say): NewTable => ({
  fields: [
    { name: say('Name'), fieldType: FieldType.RichText },
    { name: say('Packed'), fieldType: FieldType.Checkbox },
    {
      name: say('Goes into'),
      fieldType: FieldType.SingleSelect,
      options: [
        { name: say('Backpack'), color: SelectOptionColorPB.Yellow },
        { name: say('Suitcase'), color: SelectOptionColorPB.Aqua },
        { name: say('Wash bag'), color: SelectOptionColorPB.LightPink },
      ],
    },
  ],
  rows: [
    [say('Tickets'), 'Yes', say('Backpack')],
    [say('Good book'), 'Yes', say('Backpack')],
    [say('Warm socks'), '', say('Suitcase')],
    [say('Rain jacket'), '', say('Suitcase')],
    [say('Toothbrush'), '', say('Wash bag')],
  ],
});

/** The pages that greet a new user: one to write on, and a table inside it. Both count as opened. */
export function createFirstPages(context: Context, workspaceId: string): void {
  const say = speaker(context.store);
  // The place is looked up at each call, so a view goes behind those already below its parent.
  const add = (parentId: string, name: string, icon: string, layout: ViewLayoutPB) => {
    const place = lastPlace(context.store, parentId);
    return insertView(context, { id: newId(), workspaceId, parentId, place, name, icon, layout }).id;
  };
  const first = add(workspaceId, say('Getting started'), '👋', ViewLayoutPB.Document);
  createDocument(context, first, gettingStarted(say));
  // Needs the id of the first page as its parent, so that page has to be inserted before.
  const table = add(first, say('Packing list'), '🎒', ViewLayoutPB.Grid);
  createTable(context, table, packingList(say));
  // The page comes after the table, which makes it the later of the two among the recent views.
  for (const id of [table, first]) addRecent(context.store, id);
}
