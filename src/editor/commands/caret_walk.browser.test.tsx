/*
 * Builds random documents, shows them in a real editor and presses arrow keys until the caret
 * stays where it is. Left and right must come through every selectable block and end at the last
 * and the first one. Up and down must only reach the top blocks in which these two stand. The four
 * walks of a round follow on each other, each starting where the one before it ended.
 */
import { afterEach, expect, test } from 'vitest';
import { seeded } from '~/base/testing/chance.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node, NodeJson } from '~/editor/core/node.ts';
import { nodesBetween } from '~/editor/core/node_iterator.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { firstSelectable, isSelectable } from '../services/blocks/block_rules.ts';
import { showEditor } from '../services/testing/show_editor.tsx';
import { block, bullet, divider, heading, table } from '../services/testing/stored_blocks.ts';
import { press } from './testing/press_key.ts';
import { lastSelectable } from './vertical_caret_commands.ts';

let editor: ReturnType<typeof showEditor>;
afterEach(() => editor.close());

const chance = seeded();
const random = (below: number) => Math.floor(chance() * below);
/**
 * Gives "abc", "bc", "c" or an empty text, so that empty blocks occur too.
 */
const words = () => 'abc'.slice(random(4));

function someBlocks(depth: number): NodeJson[] {
  return Array.from({ length: 1 + random(3) }, () => {
    // Of seven kinds, 3 and 4 are tables, but only while `depth` is above 0. At depth 0 they
    // become bullets like 5 and 6, which ends the nesting.
    const kind = random(7);
    if (kind === 0) return divider;
    if (kind === 1) return heading(words());
    if (kind === 2) return block('code', `${words()}\n${words()}`);
    if (kind < 5 && depth > 0) {
      const rows = 1 + random(3);
      const grid = table(...Array.from({ length: 1 + random(3) }, () => Array.from({ length: rows }, words)));
      // About one cell in three gets random blocks instead of its text, perhaps with another table
      // among them.
      const cells = grid.children!.map((cell) =>
        random(3) ? cell : { ...cell, children: someBlocks(depth - 1) },
      );
      return { ...grid, children: cells };
    }
    return bullet(words(), ...(depth > 0 && random(3) === 0 ? someBlocks(depth - 1) : []));
  });
}

/** Presses the key until the caret stays. Answers with the blocks that it came to, each once. */
function walk(state: EditorState, key: string): Set<Node> {
  const blocks = new Set<Node>();
  // A caret that goes round in circles would never stay, so the walk gives up after 2000 presses.
  for (let steps = 0; steps < 2000; steps++) {
    const before = state.selection!.end;
    blocks.add(state.getNodeAtPath(before.path)!);
    press(key)(state);
    const { end } = state.selection!;
    // Joins path and offset into one text, such as "0,1,2" for offset 2 in [0, 1]. The offset is
    // always the last number, so equal texts mean equal places.
    if (String([end.path, end.offset]) === String([before.path, before.offset])) return blocks;
  }
  throw new Error(`${key} never ends`);
}

test('arrow keys lead through the whole text and back, whatever stands in it', () => {
  for (let round = 0; round < 25; round++) {
    if (round > 0) editor.close();
    editor = showEditor(someBlocks(2));
    const { state } = editor;
    const [first, last] = [firstSelectable(state)!, lastSelectable(state)!];
    const all = [...nodesBetween(state.document.root)].filter((node) => isSelectable(state, node));
    // Goes into the messages, so that a failure shows the random document that caused it.
    const stored = JSON.stringify(state.document.toJson());
    state.selection = caretAt(first.path);
    expect(walk(state, 'ArrowRight').size, `right, ${stored}`).toBe(all.length);
    expect(state.getNodeAtPath(state.selection.end.path), stored).toBe(last);
    expect(walk(state, 'ArrowLeft').size, `left, ${stored}`).toBe(all.length);
    expect(state.selection, stored).toEqual(caretAt(first.path));
    const down = walk(state, 'ArrowDown');
    const up = walk(state, 'ArrowUp');
    // A step up or down may pass blocks that stand side by side, so not all blocks are asked for.
    for (const walked of [down, up]) {
      const ends = [first, last].map((node) => [...walked].some((one) => topOf(one) === topOf(node)));
      expect(ends, `up and down, ${stored}`).toEqual([true, true]);
    }
  }
});

const topOf = (node: Node): number => node.path[0]!;
