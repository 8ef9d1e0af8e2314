import { parseColorString, rgbaColor } from '~/base/color_text.ts';
import { attributeOf } from '~/editor/core/attributes.ts';
import type { Delta } from '~/editor/core/delta.ts';
import { element, type HtmlNode } from '~/editor/core/html_node.ts';
import { isInsert } from '~/editor/core/text_operation.ts';
import { addressForOutside } from '../address.ts';

/** Rich text as elements. */
export function deltaToHtml(delta: Delta): HtmlNode[] {
  // Blanks beside each other count as one elsewhere, and at the edges of a line as none.
  const isSpaced = /^\s|\s$|\s\s|\t/.test(delta.toPlainText().replace(/(?<=\S)\n(?=\S)/g, ''));
  return delta.operations.filter(isInsert).flatMap(({ insert, attributes }) => {
    let run = linesOf(insert);
    for (const [look, tag] of tags) {
      if (attributeOf(attributes, look) === true) run = [element(tag, run)];
    }
    const style = [
      isSpaced ? 'white-space: pre-wrap' : null,
      colorStyle('background-color', attributeOf(attributes, 'bg_color')),
      colorStyle('color', attributeOf(attributes, 'font_color')),
    ];
    if (style.some(Boolean)) run = [element('span', run, { style: style.filter(Boolean).join('; ') })];
    const href = addressForOutside(attributeOf(attributes, 'href'));
    return href === null ? run : [element('a', run, { href })];
  });
}

const tags = [
  ['code', 'code'],
  ['strikethrough', 'del'],
  ['underline', 'u'],
  ['italic', 'i'],
  ['bold', 'strong'],
] as const;

const linesOf = (text: string): HtmlNode[] =>
  text.split('\n').flatMap((line, index) => [...(index > 0 ? [element('br')] : []), ...(line ? [line] : [])]);

/** Of a stored colour only its numbers are written: a text could hold any style. */
function colorStyle(property: string, stored: unknown): string | null {
  const color = typeof stored === 'string' ? parseColorString(stored) : null;
  return color === null ? null : `${property}: ${rgbaColor(color)}`;
}
