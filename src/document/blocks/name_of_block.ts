import { attributeOf } from '~/editor/core/attributes.ts';
import type { Node } from '~/editor/core/node.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { blockTypes } from './block_types.ts';

/**
 * What a screen reader says of the block in which one writes: its kind, and its place in a table. Nothing of a plain
 * line of text.
 */
export const nameOfBlock = (node: Node): string => [kindOf(node), placeOf(node)].filter(Boolean).join(', ');

function kindOf(node: Node): string | undefined {
  if (node.type === 'paragraph') return undefined;
  const type = blockTypes.find(({ type }) => type === node.type);
  const { variedBy, choices, tiles } = type ?? {};
  // Of the names of a list, its tile has the shorter one.
  const named = variedBy ? tiles : [...(choices ?? []), ...(tiles ?? [])];
  const own = named?.find(
    ({ attributes }) => !variedBy || attributes?.[variedBy] === attributeOf(node.attributes, variedBy),
  );
  return own && t(own.label);
}

/** Where the cell stands that holds the block. */
function placeOf(node: Node): string | undefined {
  for (let cell: Node | null = node; cell?.parent; cell = cell.parent) {
    const table = cell.parent;
    const rows = blockTypes.find(({ type }) => type === table.type)?.grid?.rowsOf(table);
    const row = rows?.findIndex((cells) => cells.includes(cell)) ?? -1;
    if (row >= 0) return t('editor.cellPlace', { row: row + 1, column: rows![row]!.indexOf(cell) + 1 });
  }
  return undefined;
}
