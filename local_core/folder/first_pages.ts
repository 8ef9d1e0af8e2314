import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { createDocument, type NewBlock } from '../document/document_contents.ts';
import type { Context } from '../engine/context.ts';
import { newId } from '../engine/ids.ts';
import { lastPlace } from './places.ts';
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

/** The page that greets a new user. */
export function createFirstPage(context: Context, workspaceId: string): void {
  const id = newId();
  insertView(context, {
    id,
    workspaceId,
    parentId: workspaceId,
    place: lastPlace(context.store, workspaceId),
    name: 'Getting started',
    layout: ViewLayoutPB.Document,
  });
  createDocument(context, id, gettingStarted);
}
