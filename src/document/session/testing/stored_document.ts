/*
 * Mirrors an editor's document as a flat map of blocks by id, filled once from the state's tree
 * and then changed by block actions alone. Operations gather in `changes` during a transaction and
 * are applied when it is over; `reopen` builds a document from the map, without looking at the
 * editor again. An action that can't be carried out throws.
 */
import { create } from '@bufbuild/protobuf';
import type { Document } from '~/editor/core/document.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { BlockActionTypePB, DocumentDataPBSchema } from '~proto/document_pb.ts';
import { addChangesOf, type BlockAction, noChanges } from '../block_actions.ts';
import { documentFromData } from '../document_from_data.ts';

type Block = { readonly ty: string; readonly parentId: string; data: string; children: string[] };

/** What a core has of a document when it applies an editor's changes to the letter. */
export class StoredDocument {
  readonly #blocks = new Map<string, Block>();
  readonly #pageId: string;

  constructor(state: EditorState) {
    const { root } = state.document;
    this.#pageId = root.id;
    this.#store(root, '');
    let changes = noChanges();
    state.operationStream.subscribe((operation) => addChangesOf(operation, changes));
    state.transactionStream.subscribe(({ time }) => {
      if (time === 'before') return;
      for (const action of changes.actions) this.#apply(action);
      // A new batch, or the next transaction would apply these actions again. The operation
      // listener reads the variable, so it fills the new one.
      changes = noChanges();
    });
  }

  /** The document as it is when it is opened again. */
  reopen(): Document {
    // The tree comes back from the lists of children; a block's own id also names its list.
    const entries = [...this.#blocks];
    return documentFromData(
      create(DocumentDataPBSchema, {
        pageId: this.#pageId,
        blocks: Object.fromEntries(
          entries.map(([id, { ty, data }]) => [id, { id, ty, data, childrenId: id }]),
        ),
        meta: { childrenMap: Object.fromEntries(entries.map(([id, { children }]) => [id, { children }])) },
      }),
    );
  }

  #store(node: Node, parentId: string): void {
    const children = node.children.map(({ id }) => id);
    this.#blocks.set(node.id, { ty: node.type, parentId, data: JSON.stringify(node.attributes), children });
    for (const child of node.children) this.#store(child, node.id);
  }

  #apply({ action, payload }: BlockAction): void {
    const { id = '', ty = '', data = '' } = payload?.block ?? {};
    const { prevId = '', parentId = '' } = payload ?? {};
    const parent = this.#blocks.get(parentId);
    if (!parent) throw new Error(`The block ${id} is put under ${parentId}, which isn't there`);
    if (action === BlockActionTypePB.Insert) {
      // With children a and b, a `prevId` of a gives 0 + 1, between the two. An unknown one gives
      // -1 + 1 = 0, hence the check below.
      const place = prevId === '' ? 0 : parent.children.indexOf(prevId) + 1;
      if (prevId !== '' && place === 0) throw new Error(`${id} is put behind ${prevId}, which isn't there`);
      if (this.#blocks.has(id)) throw new Error(`The block ${id} is inserted twice`);
      parent.children.splice(place, 0, id);
      this.#blocks.set(id, { ty, parentId, data, children: [] });
      return;
    }
    const block = this.#blocks.get(id);
    if (!block) throw new Error(`The block ${id} isn't there`);
    if (action === BlockActionTypePB.Update) block.data = data;
    else this.#delete(id, block);
  }

  #delete(id: string, { parentId, children }: Block): void {
    // Over a copy, since each nested call splices its block out of this very list.
    for (const child of [...children]) this.#delete(child, this.#blocks.get(child)!);
    const siblings = this.#blocks.get(parentId)?.children;
    siblings?.splice(siblings.indexOf(id), 1);
    this.#blocks.delete(id);
  }
}
