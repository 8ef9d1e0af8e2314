import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  type BlockActionPBSchema,
  BlockActionTypePB,
  type BlockPB,
  type DocumentDataPB,
} from '~proto/document_pb.ts';
import { TestCore } from '../../testing/test_core.ts';

type Action = MessageInitShape<typeof BlockActionPBSchema>;

/** The page of a new user's workspace, empty but for its first paragraph. */
export class TestDocument {
  core: TestCore;
  readonly id: string;

  private constructor(core: TestCore, id: string) {
    this.core = core;
    this.id = id;
  }

  static async open(): Promise<TestDocument> {
    const core = await TestCore.withGuest();
    const { id: parentViewId } = await core.send('ReadCurrentWorkspace');
    const { id } = await core.send('CreateView', { parentViewId, name: 'Page' });
    const document = new TestDocument(core, id);
    const { blocks, pageId } = await document.read();
    const paragraph = Object.values(blocks).find((block) => block.id !== pageId)!;
    await document.apply(remove(paragraph.id));
    core.takeNotifications();
    return document;
  }

  read(): Promise<DocumentDataPB> {
    return this.core.send('OpenDocument', { documentId: this.id });
  }

  async apply(...actions: Action[]): Promise<void> {
    await this.core.send('ApplyAction', { documentId: this.id, actions });
  }

  /** All blocks in one line: "a b(c d)" has the blocks a and b, and c and d lie in b. */
  async shown(): Promise<string> {
    return shownDocument(await this.read());
  }
}

/** As `TestDocument.shown`. Throws for a document that isn't sound: each block is reached exactly once. */
function shownDocument({ pageId, blocks, meta }: DocumentDataPB): string {
  const reached = new Set<string>();
  const show = (id: string): string => {
    const { childrenId, parentId } = blocks[id]!;
    if (reached.has(id)) throw new Error(`${id} is reached twice.`);
    reached.add(id);
    const children = meta!.childrenMap[childrenId]!.children;
    for (const child of children) {
      if (blocks[child]!.parentId !== id) throw new Error(`${child} names ${parentId} as its parent.`);
    }
    return children.length > 0 ? `${id}(${children.map(show).join(' ')})` : id;
  };
  const text = show(pageId);
  if (reached.size !== Object.keys(blocks).length) throw new Error('Some blocks are out of reach.');
  return text.slice(pageId.length + 1, -1);
}

/** A new block. Its children list and text are named after it. */
export const insert = (
  id: string,
  parentId: string,
  prevId = '',
  { data = '{"delta":[]}', ...block }: Partial<Omit<BlockPB, '$typeName'>> = {},
): Action => ({
  action: BlockActionTypePB.Insert,
  payload: {
    block: { id, ty: 'paragraph', data, childrenId: `${id}-c`, ...block },
    parentId,
    prevId,
    textId: `${id}-t`,
  },
});

export const update = (id: string, data: string): Action => ({
  action: BlockActionTypePB.Update,
  payload: { block: { id, data, parentId: id }, parentId: id },
});

export const remove = (id: string): Action => ({
  action: BlockActionTypePB.Delete,
  payload: { block: { id } },
});
