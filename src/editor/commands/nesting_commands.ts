/*
 * Moves the selected blocks one level deeper or higher, and ends editing on escape. The selection
 * is first cut into runs of neighbours; each run then becomes a move with a target path, or is
 * dropped where it has no place to go. The questions whether one can indent or outdent use the
 * same lists of moves as the commands, so the two agree. All moves go into one transaction, which
 * also gets the selection as it lies after them.
 */
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { deepestLevel, levelOf, levelsWithin } from '~/editor/core/levels.ts';
import type { Node } from '~/editor/core/node.ts';
import { mapPath } from '~/editor/core/operation_mapping.ts';
import { type Path, pathEquals, pathIsAncestor, pathNext, pathParent } from '~/editor/core/path.ts';
import type { Position } from '~/editor/core/selection.ts';
import { unfolding } from '../services/blocks/block_rules.ts';
import { EditorServiceKeys } from '../services/editor_service_keys.ts';
import { CommandShortcutEvent, type KeyEventResult } from '../services/keyboard/command_shortcut_event.ts';
import { selectedLines } from './selected_lines.ts';

const isIndentable = ({ blockTypes }: EditorState, node: Node | null): node is Node =>
  !!node && blockTypes.named(node.type)?.isIndentable === true;

/** Neighbours that go to another place together. */
type Move = { readonly nodes: readonly Node[]; readonly path: Path };

/** The selected blocks that can be moved, neighbours together. What stands beneath one of them goes along with it. */
function selectedRuns(state: EditorState): Node[][] {
  const selected = new Set(selectedLines(state));
  const runs: Node[][] = [];
  for (const node of selected) {
    // A block directly beneath a selected one is left out, as it travels inside its parent; moved
    // on its own too, it would be taken out twice.
    if (selected.has(node.parent!) || !isIndentable(state, node)) continue;
    const run = runs.at(-1);
    if (run && node.previous === run.at(-1)) run.push(node);
    else runs.push([node]);
  }
  return runs;
}

/** Indented blocks go last beneath the one before them. */
const indents = (state: EditorState): Move[] =>
  selectedRuns(state).flatMap((nodes) => {
    const before = nodes[0]!.previous;
    // Indenting adds one level to everything in the run, hence the strict comparison: a single
    // block that reaches down to the limit already keeps the whole run in place.
    const hasRoom = nodes.every((node) => levelOf(node) + levelsWithin(node) < deepestLevel);
    return hasRoom && isIndentable(state, before)
      ? { nodes, path: [...before.path, before.children.length] }
      : [];
  });

/** Outdented blocks go behind the one that they stood in. */
const outdents = (state: EditorState): Move[] =>
  selectedRuns(state).flatMap((nodes) => {
    // The blocks of a run are siblings, so the parent of the first is that of all. From a parent
    // at [2] the run goes to [3].
    const { parent } = nodes[0]!;
    return isIndentable(state, parent) ? { nodes, path: pathNext(parent.path) } : [];
  });

export const canIndent = (state: EditorState): boolean => indents(state).length > 0;
export const canOutdent = (state: EditorState): boolean => outdents(state).length > 0;

export const indentCommand = new CommandShortcutEvent({
  key: 'indent',
  command: 'tab',
  description: 'indent',
  handler: (state) => moveBlocks(state, indents(state)),
});

export const outdentCommand = new CommandShortcutEvent({
  key: 'outdent',
  command: 'shift+tab',
  description: 'outdent',
  handler: (state) => moveBlocks(state, outdents(state)),
});

/** Takes the key even when all blocks stay where they are: the focus must not leave the text for it. */
function moveBlocks(state: EditorState, moves: readonly Move[]): KeyEventResult {
  const { selection } = state;
  if (!selection) return 'ignored';
  if (moves.length === 0) return 'handled';
  const transaction = createTransaction(state);
  const places = moves.flatMap(({ nodes, path }) => {
    const above = state.getNodeAtPath(pathParent(path));
    const shown = above && unfolding(state, above);
    // Blocks moved beneath a folded one would vanish from sight, so it is unfolded in the same
    // transaction.
    if (shown) transaction.updateNode(above, shown);
    transaction.deleteNodesAtPath(nodes[0]!.path, nodes.length);
    transaction.insertNodes(path, nodes);
    const { length } = transaction.operations;
    // Read back from the recorded insertion, which tells where the run stands after the moves so
    // far. If [1] and [2] go beneath a childless [0], they get [0, 0] and [0, 1].
    const place = transaction.operations.at(-1)!.path;
    return nodes.map((node, index) => ({
      from: node.path,
      to: [...pathParent(place), place.at(-1)! + index],
      since: length,
    }));
  });
  const moved = ({ path, offset }: Position): Position => {
    const place = places.find(({ from }) => pathEquals(from, path) || pathIsAncestor(from, path));
    // Only operations after a block's own insertion can still shift it. A position outside of the
    // moved blocks has no place, so slice gets undefined and returns all operations.
    const later = transaction.operations.slice(place?.since);
    // The rest of the path is kept: when [2] goes to [0, 1], a caret in its child [2, 3] goes to
    // [0, 1, 3].
    const now = place ? [...place.to, ...path.slice(place.from.length)] : path;
    return { path: later.reduce((at, operation) => mapPath(at, operation) ?? at, now), offset };
  };
  transaction.afterSelection = { start: moved(selection.start), end: moved(selection.end) };
  state.apply(transaction);
  return 'handled';
}

export const exitEditingCommand = new CommandShortcutEvent({
  key: 'exit the editing mode',
  command: 'escape',
  description: 'exit editing mode',
  handler: (state) => {
    state.selection = null;
    state.services.get(EditorServiceKeys.keyboardService)?.closeKeyboard();
    return 'handled';
  },
});
