import type { Caret } from '~/editor/core/caret.ts';
import type { Node } from '~/editor/core/node.ts';

/** What somebody types for a mention: its sign, and the letters behind it. */
export interface TypedMention {
  /** What is put in the place of another mention, or Enter behind that, moves both. */
  node: Node;
  start: number;
  readonly sign: string;
  /** How many letters follow in the block. They stay what they are. */
  readonly behind: number;
}

const endOf = ({ node, behind }: TypedMention): number => (node.delta?.length ?? 0) - behind;

/** The sign included. */
export const lengthOf = (typed: TypedMention): number => endOf(typed) - typed.start;

/** The letters behind the sign. Undefined when the caret has left them, or when the sign is a mere sign. */
export function queryOf(typed: TypedMention, caret: Caret | null): string | undefined {
  const { node, sign, start } = typed;
  const [from, end] = [start + sign.length, endOf(typed)];
  if (caret?.node !== node || caret.offset < from || caret.offset > end) return undefined;
  const query = node.delta?.toPlainText().slice(from, end) ?? '';
  // As in "1 + 1" and "+1".
  const isMereSign = /^\s|\n/.test(query) || (sign === '+' && /^\p{Nd}/u.test(query));
  return isMereSign ? undefined : query;
}
