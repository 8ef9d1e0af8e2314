/*
 * Tests documents from the outside: requests go to a core, and what comes back is compared. Most
 * tests start from the tree that `filled` builds, apply one or more steps to it and compare
 * `shown()`, which writes children in brackets behind their parent, as in `a b(c d) e`. Besides
 * steps, the tests cover texts, ids that clash and documents that don't exist.
 */
import { describe, expect, test } from 'vitest';
import { BlockActionTypePB } from '~proto/document_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { insert, remove, TestDocument, update } from './testing/test_document.ts';

/** A document with the blocks "a b(c d) e", and its page block. */
async function filled(): Promise<{ document: TestDocument; page: string }> {
  const document = await TestDocument.open();
  const { pageId: page } = await document.read();
  // The third argument names the block that comes before. Without it, the new block becomes the
  // first child of its parent.
  await document.apply(
    insert('a', page),
    insert('b', page, 'a'),
    insert('c', 'b'),
    insert('d', 'b', 'c'),
    insert('e', page, 'b'),
  );
  // Drops what the setup has caused, so that a test sees only the notifications of its own steps.
  document.core.takeNotifications();
  return { document, page };
}

describe('a step', () => {
  // Each row has a name, the actions of one step and the tree expected after it. An insert with an
  // existing id first deletes that block with all in it: putting `b` behind `e` loses `c` and `d`.
  // In the last row the parent `c` goes the same way, so `b` has no parent left and lands at the
  // end of the page: `a e b`.
  test.each<[string, (page: string) => Parameters<TestDocument['apply']>, string]>([
    ['puts a block first', (page) => [insert('n', page)], 'n a b(c d) e'],
    ['puts a block behind another', (page) => [insert('n', page, 'a')], 'a n b(c d) e'],
    ['deletes a block with all in it', () => [remove('b')], 'a e'],
    ['ignores a block that is gone', () => [remove('x'), update('x', '{}')], 'a b(c d) e'],
    ['brings a deleted block back', (page) => [remove('a'), insert('a', page, 'e')], 'b(c d) e a'],
    ['replaces a block that still exists', (page) => [insert('b', page, 'e')], 'a e b'],
    ['moves a block into another', () => [remove('a'), insert('a', 'b', 'c')], 'b(c a d) e'],
    ['puts a block last when the one before it is gone', () => [insert('n', 'b', 'x')], 'a b(c d n) e'],
    ['puts a block last when the one before it has moved', () => [insert('n', 'b', 'a')], 'a b(c d n) e'],
    ['puts a block at the end when its parent is gone', () => [insert('n', 'x', 'y')], 'a b(c d) e n'],
    ['never loses a block within itself', () => [insert('b', 'c')], 'a e b'],
  ])('%s', async (_, actions, shown) => {
    const { document, page } = await filled();
    await document.apply(...actions(page));
    expect(await document.shown()).toBe(shown);
    // A step tells of itself once, also when it has two actions.
    const [told, ...others] = document.core.takeNotifications();
    expect(told).toMatchObject({
      kind: 'DidReceiveUpdate',
      id: document.id,
      payload: { events: [], isRemote: false },
    });
    expect(others).toEqual([]);
  });

  test('without actions says nothing', async () => {
    const { document } = await filled();
    // A step without actions returns before anything is posted.
    await document.apply();
    expect(document.core.takeNotifications()).toEqual([]);
  });

  test('notes in the log what it met, without a word of the page', async () => {
    const { document } = await filled();
    // Both actions miss: `x` is neither a block to update nor a parent to insert into. The log
    // must give both reasons, but nothing of the data that came along.
    await document.apply(update('x', '{"delta":[{"insert":"secret"}]}'), insert('n', 'x'));
    const log = document.core.host.logLines.join('\n');
    expect(log).toContain('the block is gone');
    expect(log).toContain('its parent is gone');
    expect(log).not.toContain('secret');
  });

  const { InvalidParams, NotSupportYet } = ErrorCode;
  // Builds an action by hand, for kinds that the helpers `insert`, `update` and `remove` don't
  // make.
  const other = (action: number) => ({ action, payload: { block: { id: 'a' } } });
  test.each<[string, ErrorCode, (page: string) => Parameters<TestDocument['apply']>]>([
    ['deletes the whole page', InvalidParams, (page) => [remove(page)]],
    ['replaces the whole page', InvalidParams, (page) => [insert(page, 'a')]],
    ['names no block', InvalidParams, () => [{ action: BlockActionTypePB.Delete }]],
    ['moves', NotSupportYet, () => [other(BlockActionTypePB.Move)]],
    ['is of an unknown kind', NotSupportYet, () => [other(77)]],
  ])('is refused whole when it %s', async (_, code, actions) => {
    const { document, page } = await filled();
    // Two valid actions go first and would move `a` to the end. That the tree still begins with
    // `a` shows that a refusal undoes the actions before it, too.
    const step = document.apply(remove('a'), insert('a', page, 'e'), ...actions(page));
    expect(await document.core.codeOf(step)).toBe(code);
    expect(await document.shown()).toBe('a b(c d) e');
    expect(document.core.takeNotifications()).toEqual([]);
  });
});

test('keeps the order through any number of blocks at one place', async () => {
  const { document, page } = await filled();
  // Each newcomer goes directly behind `a` and pushes the earlier ones back, so the last one,
  // `n99`, stands first and `n0` last. Blocks are read in order of `place`, so a hundred inserts
  // into one gap must still get places that differ.
  for (let i = 0; i < 100; i++) await document.apply(insert(`n${i}`, page, 'a'));
  const newcomers = Array.from({ length: 100 }, (_, i) => `n${99 - i}`);
  expect(await document.shown()).toBe(`a ${newcomers.join(' ')} b(c d) e`);
});

test('keeps data as it was sent', async () => {
  const { document, page } = await filled();
  await document.apply(
    update('a', '{ "x": null, "delta": [{"insert": "hé"}] }'),
    update(page, '{"cover_selection":"red"}'),
    insert('n', page, '', { data: '' }),
  );
  // Reads from a reopened core, so that only what was really stored counts.
  document.core = await document.core.reopen();
  const { blocks, meta } = await document.read();
  // The data comes back as the same string, with its spaces and its null. The ids `a-c` and `a-t`
  // are those that `insert` gives to the block `a`.
  expect(blocks.a).toMatchObject({
    ty: 'paragraph',
    data: '{ "x": null, "delta": [{"insert": "hé"}] }',
    parentId: page,
    childrenId: 'a-c',
    externalId: 'a-t',
    externalType: 'text',
  });
  expect(blocks[page]!.data).toBe('{"cover_selection":"red"}');
  // Empty data becomes an empty object.
  expect(blocks.n!.data).toBe('{}');
  // The text is written anew from the data, hence without the space that the data has after
  // `"insert":`.
  expect(meta!.textMap['a-t']).toBe('[{"insert":"hé"}]');
});

// Some of these can't be parsed, others parse into something that is no block data. The last one
// contains `_id"` and so meets the condition of `mayRefer`, but `referToCopies` can't parse it and
// returns it unchanged.
test.each(['{"delta":', '[]', 'null', '{"delta":[{"insert":"x","attributes":1}]}', '{"view_id":"'])(
  'keeps %s, which no editor reads, also in a copy of the page',
  async (data) => {
    const { document, page } = await filled();
    const { core, id } = document;
    // `CreateText` stores its delta without reading it, so even a broken one is accepted here.
    await core.send('CreateText', { documentId: id, textId: 'n-t', delta: data });
    await document.apply(insert('n', page, '', { data }), update('a', data));
    await core.send('DuplicateView', { id });
    const { views } = await core.send('ReadCurrentWorkspace');
    // The original and its copy both have names that begin with `Page`.
    const pages = views.filter(({ name }) => name.startsWith('Page'));
    expect(pages).toHaveLength(2);
    for (const { id: documentId } of pages) {
      const { blocks } = await core.send('OpenDocument', { documentId });
      expect([blocks.n!.data, blocks.a!.data]).toEqual([data, data]);
    }
  },
);

describe('texts', () => {
  const textOf = async (document: TestDocument, textId: string) =>
    (await document.read()).meta!.textMap[textId];
  // Sends to the text `n-t`, which is the one that `insert('n', ...)` gives to its block.
  const send = (document: TestDocument, event: 'CreateText' | 'ApplyTextDeltaEvent', delta?: string) =>
    document.core.send(event, { documentId: document.id, textId: 'n-t', delta });

  test('grow by changes whose lengths count UTF-16 units', async () => {
    const { document, page } = await filled();
    await send(document, 'CreateText', '[{"insert":"a😀b"}]');
    // This data has no delta, so the block's text is the one sent before, not one from the data.
    await document.apply(insert('n', page, '', { data: '{"level":1}' }));
    // The emoji counts as two units: `retain` 3 passes over `a` and the emoji, `c` comes in behind
    // them, and `delete` 1 takes away the `b`.
    await send(
      document,
      'ApplyTextDeltaEvent',
      '[{"retain":3},{"insert":"c","attributes":{"bold":true}},{"delete":1}]',
    );
    // All four read as a change without operations and leave the text alone.
    for (const nothing of [undefined, '', 'null', '[]']) await send(document, 'ApplyTextDeltaEvent', nothing);
    document.core = await document.core.reopen();
    expect(await textOf(document, 'n-t')).toBe(
      '[{"insert":"a😀"},{"insert":"c","attributes":{"bold":true}}]',
    );
    // Without a delta, `CreateText` starts the text over as an empty one.
    await send(document, 'CreateText');
    expect(await textOf(document, 'n-t')).toBe('[]');
  });

  test('follow the data of their block, also when the step broke off before it', async () => {
    const { document, page } = await filled();
    await send(document, 'CreateText', '[{"insert":"one two"}]');
    await document.apply(insert('n', page, '', { data: '{"delta":[{"insert":"one two"}]}' }));
    // Enter between the words begins with the shorter text. Without the rest, "two" would be lost.
    await send(document, 'ApplyTextDeltaEvent', '[{"retain":4},{"delete":3}]');
    // The data still holds both words, and it wins over the shorter text.
    expect(await textOf(document, 'n-t')).toBe('[{"insert":"one two"}]');
    await document.apply(update('n', '{"delta":[{"insert":"one "}]}'));
    expect(await textOf(document, 'n-t')).toBe('[{"insert":"one "}]');
    // Data that loses its delta empties the text. An older one must not come back.
    await document.apply(update('n', '{}'));
    expect(await textOf(document, 'n-t')).toBe('[]');
  });

  test('of 10 MB come back whole', async () => {
    const { document, page } = await filled();
    // In UTF-8, `ä` takes 2 bytes and the emoji 4, so 1,700,000 pairs make 10.2 MB. In UTF-16
    // units it is half as much, so a mix-up of the two would show.
    const delta = JSON.stringify([{ insert: 'ä😀'.repeat(1_700_000) }]);
    await send(document, 'CreateText', delta);
    await document.apply(insert('n', page, '', { data: `{"delta":${delta}}` }));
    expect(await textOf(document, 'n-t')).toBe(delta);
  });

  test('that make no sense are refused', async () => {
    const { document } = await filled();
    expect(await document.core.codeOf(send(document, 'ApplyTextDeltaEvent', '[{'))).toBe(
      ErrorCode.DocumentDataInvalid,
    );
    // A request without a text id is refused by `named`.
    const unnamed = document.core.send('CreateText', { documentId: document.id });
    expect(await document.core.codeOf(unnamed)).toBe(ErrorCode.InvalidParams);
  });
});

test('two children lists that share an id by chance stay two', async () => {
  const { document, page } = await filled();
  // `n` brings the id of the children list that `b` has already. `readDocument` gives the second
  // of the two its own block id as list id, so `m` shows up below `n` alone.
  await document.apply(insert('n', page, '', { childrenId: 'b-c' }), insert('m', 'n'));
  expect(await document.shown()).toBe('n(m) a b(c d) e');
});

test('ids of blocks are unique only within their document', async () => {
  const { document, page } = await filled();
  const { core } = document;
  const { id: parentViewId } = await core.send('ReadCurrentWorkspace');
  const { id: documentId } = await core.send('CreateView', { parentViewId });
  const other = await core.send('OpenDocument', { documentId });
  // Uses the ids `a` and `b` in a second document. The first one must keep both.
  await core.send('ApplyAction', { documentId, actions: [insert('a', other.pageId), remove('b')] });
  expect(await document.shown()).toBe('a b(c d) e');
  expect(page).not.toBe(other.pageId);
});

test('an unknown document is refused, and closing never is', async () => {
  const { core } = await TestDocument.open();
  const documentId = 'nothing';
  // Each of these looks up the document first, so the missing document is what they report, even
  // where the request lacks actions or a delta.
  for (const request of [
    core.send('OpenDocument', { documentId }),
    core.send('GetDocumentData', { documentId }),
    core.send('ApplyAction', { documentId }),
    core.send('CreateText', { documentId, textId: 'a' }),
    core.send('ApplyTextDeltaEvent', { documentId, textId: 'a' }),
  ]) {
    expect(await core.codeOf(request)).toBe(ErrorCode.RecordNotFound);
  }
  // The test fails if this rejects.
  await core.send('CloseDocument', { documentId });
});
