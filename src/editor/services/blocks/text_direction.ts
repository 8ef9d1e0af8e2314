import { attributeOf } from '~/editor/core/attributes.ts';
import { detectTextDirection } from '~/editor/core/letter_direction.ts';
import type { Node } from '~/editor/core/node.ts';

export type TextDirection = 'ltr' | 'rtl';

/** A stored direction: "ltr", "rtl" or "auto", or whatever else a document holds. */
type StoredDirection = string | null;

export interface DirectionSurroundings {
  /** What holds for blocks that say nothing themselves. */
  readonly defaultDirection?: string | null;
  /** The direction of the app around the text. */
  readonly layoutDirection: TextDirection;
  /** Code runs to the right, also below a comment in Arabic, and says nothing of the words around it. */
  readonly isCode?: (node: Node) => boolean;
  /** How another block is drawn at present; null when it isn't. */
  readonly drawnDirection: (node: Node) => TextDirection | null;
}

function textDirectionAttribute(node: Node, defaultDirection: StoredDirection): StoredDirection {
  const stored = attributeOf(node.attributes, 'textDirection');
  return typeof stored === 'string' ? stored : defaultDirection;
}

/**
 * Which way a block's text runs: as it is told to, or as its first letter does. One without any letter stands where the
 * text before it stands.
 */
export function resolveTextDirection(node: Node, surroundings: DirectionSurroundings): TextDirection {
  const { defaultDirection = null, layoutDirection } = surroundings;
  const wanted = textDirectionAttribute(node, defaultDirection);
  const fixed = directionNamed(wanted);
  if (fixed) return fixed;
  if (surroundings.isCode?.(node)) return 'ltr';
  const text = node.delta?.toPlainText() ?? '';
  const found = wanted === null ? null : detectTextDirection(text);
  if (found) return found;
  const before = wanted === 'auto' ? previousBlockDirection(node, surroundings) : null;
  return before ?? directionNamed(defaultDirection) ?? layoutDirection;
}

/**
 * The direction of the siblings before the node or, for a first child, of the block that it stands in. Of a page that
 * has just been opened nothing is drawn yet: there the texts tell. A picture or a line says nothing, and of a table's
 * cell its words do: a number in it stands where the words above it stand.
 */
function previousBlockDirection(node: Node, surroundings: DirectionSurroundings): TextDirection | null {
  const { defaultDirection, drawnDirection, isCode } = surroundings;
  const directionOf = (block: Node, words: Node | null) => {
    const wanted = textDirectionAttribute(block, defaultDirection === 'auto' ? 'auto' : null);
    if (wanted !== 'auto') return directionNamed(wanted);
    if (!words?.delta || isCode?.(words)) return null;
    return drawnDirection(words) ?? detectTextDirection(words.delta.toPlainText());
  };
  for (let before = node.previous; before; before = before.previous) {
    const direction = directionOf(before, before.delta ? before : before.childAt(0));
    if (direction) return direction;
  }
  const { parent } = node;
  return parent && (directionOf(parent, parent) ?? previousBlockDirection(parent, surroundings));
}

const directionNamed = (name: StoredDirection): TextDirection | null =>
  name === 'ltr' || name === 'rtl' ? name : null;
