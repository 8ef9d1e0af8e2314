import type { Nodes } from 'mdast';
import { fromMarkdown } from 'mdast-util-from-markdown';
import { gfmStrikethroughFromMarkdown } from 'mdast-util-gfm-strikethrough';
import { gfmStrikethrough } from 'micromark-extension-gfm-strikethrough';
import type { Attributes } from '~/editor/core/attributes.ts';
import { Delta } from '~/editor/core/delta.ts';
import { append, makeInsert, type TextOperation } from '~/editor/core/text_operation.ts';
import { addressFromOutside } from '../address.ts';

/** What stands in a line. No sign at its start makes a block of it: that has been decided before. */
export function markdownToDelta(line: string): Delta {
  const signs = line.match(/[*_~`<>[\]\\&]/g)?.length ?? 0;
  if (signs === 0 || signs > mostSigns) return new Delta().insert(line.replace(/^[ \t]+|[ \t]+$/g, ''));
  return textIn(fromMarkdown(line, options), line);
}

/** The words in a part of what was read from the source, with their looks. */
export function textIn(part: Nodes, source: string): Delta {
  const text: TextOperation[] = [];
  let underlines = 0;
  const read = (node: Nodes, around: Attributes): void => {
    // Of the markup in a line nothing counts but this and the line break.
    if (node.type === 'html' && node.value === '<u>') underlines++;
    if (node.type === 'html' && node.value === '</u>') underlines = Math.max(0, underlines - 1);
    const looks = { ...around, ...looksOf(node) };
    const words = wordsOf(node, source);
    if (words !== null) {
      append(text, makeInsert(words, underlines > 0 ? { ...looks, underline: true } : looks));
    } else if ('children' in node) {
      for (const child of node.children) read(child, looks);
    }
  };
  read(part, {});
  return new Delta(text);
}

/** A line with more of them was never written by hand, and could take minutes. It is read as it stands. */
const mostSigns = 2000;

const blockSyntax = [
  'blockQuote',
  'codeFenced',
  'codeIndented',
  'definition',
  'headingAtx',
  'htmlFlow',
  'list',
  'setextUnderline',
  'thematicBreak',
];

const options = {
  extensions: [gfmStrikethrough({ singleTilde: false }), { disable: { null: blockSyntax } }],
  mdastExtensions: [gfmStrikethroughFromMarkdown()],
};

function looksOf(node: Nodes): Attributes | null {
  if (node.type === 'strong') return { bold: true };
  if (node.type === 'emphasis') return { italic: true };
  if (node.type === 'delete') return { strikethrough: true };
  if (node.type === 'inlineCode') return { code: true };
  const href = node.type === 'link' || node.type === 'image' ? addressFromOutside(node.url) : null;
  return href === null ? null : { href };
}

/** Null for what only holds other things. */
function wordsOf(node: Nodes, line: string): string | null {
  if (node.type === 'text' || node.type === 'inlineCode') return node.value;
  if (node.type === 'break' || (node.type === 'html' && /^<br\s*\/?>$/i.test(node.value))) return '\n';
  if (node.type === 'image') return node.alt || node.url;
  // A link that can't be opened from here, and a reference, which has no form here, stay as they stand in the source.
  const isLost = node.type === 'link' && addressFromOutside(node.url) === null;
  if (isLost || /Reference$/.test(node.type)) {
    return line.slice(node.position?.start.offset, node.position?.end.offset);
  }
  return null;
}
