/*
 * Builds the JSON of document blocks, so that a document can be written down as nested calls. The
 * shortcuts for blocks with a text all end in `blockWith`, which lays out type, children and data;
 * `divider` and `table` write their JSON directly.
 */
import type { Attributes } from '~/editor/core/attributes.ts';
import type { NodeJson } from '~/editor/core/node.ts';

/** Blocks as they are stored. */

export const block = (type: string, text: string, ...children: NodeJson[]): NodeJson =>
  blockWith(type, text, {}, ...children);

/**
 * An empty text gives an empty delta and not an insert of nothing, and a block without children
 * gets no `children` key. The attributes are spread after the delta, so one named `delta` would
 * replace the text.
 */
export const blockWith = (
  type: string,
  text: string,
  attributes: Attributes,
  ...children: NodeJson[]
): NodeJson => ({
  type,
  ...(children.length > 0 && { children }),
  data: { delta: text ? [{ insert: text }] : [], ...attributes },
});

export const heading = (text: string, level = 1): NodeJson => blockWith('heading', text, { level });
export const bullet = (text: string, ...children: NodeJson[]): NodeJson =>
  block('bulleted_list', text, ...children);
export const divider: NodeJson = { type: 'divider' };

/** Given column by column; a text stands for a line of it. */
export const table = (...columns: (readonly (string | NodeJson)[])[]): NodeJson => ({
  type: 'table',
  data: { colsLen: columns.length, rowsLen: columns[0]!.length },
  children: columns.flatMap((texts, colPosition) =>
    texts.map((content, rowPosition) => ({
      type: 'table/cell',
      data: { colPosition, rowPosition },
      children: [typeof content === 'string' ? block('paragraph', content) : content],
    })),
  ),
});
