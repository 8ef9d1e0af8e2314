import { attributeOf } from '~/editor/core/attributes.ts';
import type { Node } from '~/editor/core/node.ts';
import { countAncestors } from '../count_ancestors.ts';

const type = 'numbered_list';

/** Where an item stands in its run of numbered siblings. */
interface Place {
  readonly first: Node;
  readonly index: number;
}

/** A node's list of children is never changed in place, so each list is counted through only once. */
const placesIn = new WeakMap<readonly Node[], ReadonlyMap<Node, Place>>();

function placeOf(node: Node): Place {
  const siblings = node.parent?.children;
  if (!siblings) return { first: node, index: 0 };
  let places = placesIn.get(siblings);
  if (!places) {
    const counted = new Map<Node, Place>();
    let before: Place | null = null;
    for (const sibling of siblings) {
      if (sibling.type !== type) {
        before = null;
        continue;
      }
      before = before ? { first: before.first, index: before.index + 1 } : { first: sibling, index: 0 };
      counted.set(sibling, before);
    }
    places = counted;
    placesIn.set(siblings, places);
  }
  return places.get(node) ?? { first: node, index: 0 };
}

/** A run of items counts on from the "number" of its first one. */
export function numberedListNumber(node: Node): number {
  const { first, index } = placeOf(node);
  const start = attributeOf(first.attributes, 'number');
  return (Number.isSafeInteger(start) ? (start as number) : 1) + index;
}

/** What stands in front of a numbered item: "1.", one level in "a.", then "I.", and again from the start. */
export function numberedListLabel(node: Node): string {
  const forms = [String, inLetters, inRomanNumerals];
  return `${forms[countAncestors(node, type) % 3]!(numberedListNumber(node))}.`;
}

/** a to z, then aa, ab and so on; there is no letter for 0 and below. */
function inLetters(number: number): string {
  if (number < 1) return String(number);
  let letters = '';
  for (let left = number; left > 0; left = Math.floor((left - 1) / 26)) {
    letters = String.fromCharCode(97 + ((left - 1) % 26)) + letters;
  }
  return letters;
}

const numerals = [
  ...([
    ['M', 1000],
    ['CM', 900],
    ['D', 500],
    ['CD', 400],
    ['C', 100],
    ['XC', 90],
  ] as const),
  ...([
    ['L', 50],
    ['XL', 40],
    ['X', 10],
    ['IX', 9],
    ['V', 5],
    ['IV', 4],
    ['I', 1],
  ] as const),
];

function inRomanNumerals(number: number): string {
  if (number < 1 || number > 3999) return String(number);
  let text = '';
  let left = number;
  for (const [numeral, value] of numerals) {
    for (; left >= value; left -= value) text += numeral;
  }
  return text;
}
