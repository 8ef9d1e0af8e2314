/*
 * Times the editor's document model by itself, with no page and no core. Opening and undoing get a
 * fresh state in each round, while typing goes on in one state through all nine, so its texts grow
 * from round to round.
 */
import { documentFromJson } from '~/editor/core/document.ts';
import { createTransaction, EditorState } from '~/editor/core/editor_state.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { type Measurement, median } from './measurement.ts';

const blocks = 10_000;
/**
 * Kept as a string, so that each opening parses it anew and no two states share objects.
 */
const stored = JSON.stringify({
  document: {
    type: 'page',
    children: Array.from({ length: blocks }, (_, index) => ({
      type: 'paragraph',
      data: { delta: [{ insert: `Paragraph ${index} with a few words in it.` }] },
    })),
  },
});

const open = (historyLimit?: number) =>
  new EditorState(documentFromJson(JSON.parse(stored)), { historyLimit });

const timed = (work: () => void): number => {
  const start = performance.now();
  work();
  return performance.now() - start;
};

/** Types as a user does: mostly on in one block, now and then elsewhere. */
function type(state: EditorState, letters: number): void {
  for (let count = 0; count < letters; count++) {
    // Moves on after 50 letters: the first 50 go into block 0, the next into 7,919, then into
    // 15,838 % 10,000 = 5,838.
    const index = (Math.floor(count / 50) * 7919) % blocks;
    const node = state.getNodeAtPath([index])!;
    const transaction = createTransaction(state);
    transaction.insertText(node, node.delta!.length, 'x');
    state.apply(transaction);
  }
}

export default async function measureDocumentModel(): Promise<Measurement[]> {
  // Array.from fills the places with undefined. `map` would skip the holes of a bare `new
  // Array(9)` and time nothing.
  const rounds = Array.from({ length: 9 });

  const opening = median(rounds.map(() => timed(() => open())));

  const state = open();
  state.selection = caretAt([0]);
  const typing = median(rounds.map(() => timed(() => type(state, 1_000)) / 1_000));

  const undoing = median(
    rounds.map(() => {
      // The history has to hold all 1,000 steps that are undone below.
      const long = open(1_000);
      for (let step = 0; step < 1_000; step++) {
        const transaction = createTransaction(long);
        // Every fourth step adds a block, 250 in all. The document only grows, so an index below
        // 10,000 always finds one.
        if (step % 4 === 0) transaction.insertNode([(step * 7919) % blocks], paragraphNode({ text: 'new' }));
        else transaction.insertText(long.getNodeAtPath([(step * 7919) % blocks])!, 3, 'x');
        long.apply(transaction);
        // Ends the step here, so that edits don't run together and each undo below has one of its
        // own.
        long.undoManager.seal();
      }
      const time = timed(() => {
        for (let step = 0; step < 1_000; step++) long.undoManager.undo();
      });
      long.dispose();
      return time;
    }),
  );
  state.dispose();

  return [
    { name: 'one typed character among 10,000 blocks', value: typing, unit: 'ms', limit: 0.1 },
    { name: 'undoing 1,000 steps among 10,000 blocks', value: undoing, unit: 'ms', limit: 200 },
    { name: 'opening 10,000 blocks from their JSON', value: opening, unit: 'ms', limit: 100 },
  ];
}
