import type { BlockTypes } from '~/editor/core/block_types.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import type { Position, Selection } from '~/editor/core/selection.ts';
import type { CopiedBlocks, OpenEnds } from '~/editor/formats/copied_blocks.ts';
import { setSign } from '~/editor/formats/plain_text.ts';
import { formsOf } from '~/editor/formats/written_forms.ts';
import { meantNodes, meantSelection } from '../input/meant_selection.ts';

/**
 * Copies of the selected blocks, one beneath the other as they stand, the first and the last one cut to what is
 * selected. A block that this app doesn't know is copied whole, and several cells as a table of their own.
 */
export function selectedBlocks(state: EditorState, selection: Selection): CopiedBlocks {
  const { blockTypes } = state;
  const { start, end } = meantSelection(state, selection);
  const nodes = meantNodes(state, { start, end });
  const copies = new Map<Node, Node>();
  /** What needs no copy of its own. */
  const done = new Set<Node>();
  const topmost: Node[] = [];
  const [firstCell, lastCell] = [nodes[0], nodes.at(-1)].map((node) => node && blockTypes.cellOf(node));
  const isOneCell = firstCell === lastCell;

  /** The copy of what the node stands in. Out of several cells, the cells and their table come along. */
  const frameFor = (node: Node): Node | undefined => {
    const cell = blockTypes.cellOf(node);
    const above = copies.get(node.parent!);
    if (above || isOneCell || !cell) return above;
    const frame = node === cell ? cell.parent! : cell;
    return copies.get(frame) ?? put(frame, frame.copyWith({ children: [] }));
  };
  const put = (node: Node, copy: Node): Node => {
    const above = frameFor(node);
    copies.set(node, copy);
    if (above) above.insert(copy);
    else topmost.push(copy);
    return copy;
  };

  nodes.forEach((node, index) => {
    if (done.has(node.parent!)) {
      done.add(node);
      return;
    }
    const isKnown = blockTypes.of(node) !== null;
    if (!isKnown) done.add(node);
    const from = index === 0 ? start.offset : 0;
    const to = index === nodes.length - 1 ? end.offset : undefined;
    const delta = node.delta?.slice(from, to).toJson();
    const copy = node.copyWith({
      ...(isKnown && { children: [] }),
      ...(delta && { attributes: { ...node.attributes, delta } }),
    });
    const sign = formsOf(blockTypes, node).plainSign?.(node);
    // An end before a line's first letter only selects the line break. An empty cell is selected whole.
    const isBreak = index > 0 && to === 0 && (isOneCell || !!node.delta?.length);
    const isHalf = from > 0 || isBreak;
    if (sign && (nodes.length > 1 || isNumberOfLine(sign, copy, node))) setSign(copy, isHalf ? '' : sign);
    put(node, copy);
  });
  const openEnds = openEndsOf(nodes, start, end);
  if (isOneCell) return { blocks: topmost, openEnds };
  const blocks = topmost.map((block) => withoutGaps(block, blockTypes));
  if (firstCell?.parent === lastCell?.parent) return { blocks };
  // What was selected in a table joins no text where it is pasted.
  return { blocks, openEnds: { start: !firstCell && openEnds.start, end: !lastCell && openEnds.end } };
}

/** A single item is copied without its sign, but a number may belong to its words: "24. December, at noon". */
const isNumberOfLine = (sign: string, copy: Node, { delta }: Node): boolean =>
  /^\d/.test(sign) && copy.delta?.length === delta?.length && /\S\s+\S/.test(delta?.toPlainText() ?? '');

function openEndsOf(nodes: readonly Node[], start: Position, end: Position): OpenEnds {
  const [first, last] = [nodes[0]?.delta, nodes.at(-1)?.delta];
  // A selection that ends before a block's first letter has the line break before that block.
  const isUpToBreak = nodes.length > 1 && end.offset === 0;
  return { start: !!first && start.offset > 0, end: !!last && (isUpToBreak || end.offset < last.length) };
}

/** A table without the rows and columns of which nothing was copied. */
function withoutGaps(block: Node, types: BlockTypes): Node {
  const { grid } = types.named(block.type) ?? {};
  const rows = grid?.rowsOf(block) ?? [];
  if (!grid || rows.every((cells) => cells.every((cell) => cell !== null))) return block;
  const columns = rows[0]!.map((_, column) => rows.some((cells) => cells[column]));
  const left = rows.filter((cells) => cells.some((cell) => cell !== null));
  return grid.withRows(
    block,
    left.map((cells) => cells.filter((_, column) => columns[column])),
  );
}
