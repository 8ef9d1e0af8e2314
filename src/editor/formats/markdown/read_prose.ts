/*
 * Turns Markdown source into editor blocks by way of a syntax tree. Formulas are first cut out and
 * numbered placeholders put in, then the text is parsed, and a recursive walk makes nodes of the
 * tree. Offsets in the tree count in the text with placeholders, so slices are cut from that text,
 * and formulas are put back afterwards, as formulas or as they were written. Source that is too
 * costly, nests too deeply or yields no block becomes plain paragraphs, line by line.
 */
import type { List, ListItem, Nodes, Table } from 'mdast';
import { fromMarkdown } from 'mdast-util-from-markdown';
import { gfmFromMarkdown } from 'mdast-util-gfm';
import { gfm } from 'micromark-extension-gfm';
import { Delta } from '~/editor/core/delta.ts';
import { deepestLevel, levelsWithin } from '~/editor/core/levels.ts';
import { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { objectLetter } from '~/editor/core/text_object.ts';
import { isInsert } from '~/editor/core/text_operation.ts';
import { rowAsLine, tableOf } from '../table_cells.ts';
import { textIn } from './read_markdown_text.ts';
import { unwrapLines } from './unwrap_lines.ts';

/**
 * Reads Markdown as other programs write it, by its common rules: a blank line only parts two blocks, and a line that
 * was wrapped goes on with the next one. Formulas come as formulas.
 */
export function proseToBlocks(markdown: string): Node[] {
  // Any placeholder sign in the input has to go first, or digits between two of them would later
  // be looked up as the number of a formula that was never stored.
  const source = markdown.replace(/\r\n?/g, '\n').replaceAll(mark, '');
  const signs = source.match(/[*_~`<>[\]\\&|]/g)?.length ?? 0;
  if (signs <= mostSigns && !tooDeep.test(source)) {
    const { blocks } = new ProseReader(source);
    if (blocks.length > 0 && blocks.every((block) => levelsWithin(block) < deepestLevel)) return blocks;
  }
  // Blank lines count here: "a\n\nb" gives three paragraphs, and an empty source gives a single
  // empty one.
  return source.split('\n').map((text) => paragraphNode({ text }));
}

/** A text with more signs than this isn't read as Markdown, which could take minutes. */
const mostSigns = 20_000;
/** A line with as many quotes and lists in each other would take minutes, too. */
const tooDeep = /^(?:[ \t]*(?:>|(?:[-+*]|\d+[.)])[ \t])){100}/m;

/** Holds the place of a formula: its signs would mean something else in Markdown. */
const mark = '\ufdd1';
/**
 * The group around the digits matters: `split` then returns text at even places and formula
 * numbers at odd ones.
 */
const held = new RegExp(`${mark}(\\d+)${mark}`, 'g');

/** Up to a blank line, as no formula has one. */
const within = '((?:(?!\\n[ \\t]*\\n)[^]){1,5000}?)';
/**
 * Each alternative has one group, and their order is the order in which the constructor names
 * them. `$x$` and `$a^2$` match the last one, but "$5 or $6" has none of its signs between the
 * dollars and stays text.
 */
const formulas = new RegExp(
  [
    `\\\\\\[${within}\\\\\\]`,
    `(?<!\\\\)\\$\\$${within}\\$\\$`,
    `\\\\\\(${within}\\\\\\)`,
    // Between two prices stand words, and none of these signs.
    '(?<![\\\\\\w$])\\$((?=[^$\\n]*[\\\\^_={}]|[a-z]\\$)[^\\s$](?:[^$\\n]*[^\\s$\\\\])?)\\$(?![\\d$])',
  ].join('|'),
  'gi',
);

class ProseReader {
  readonly blocks: Node[];
  readonly #source: string;
  readonly #formulas: { source: string; formula: string; isBlock: boolean }[] = [];

  constructor(source: string) {
    // Only the group of the alternative that matched is defined. A formula of blanks alone stays
    // as it was. The entry is pushed before its number is taken, so the first formula gets 0, its
    // index in the list.
    this.#source = source.replace(formulas, (found, ...[block, dollars, inLine, single]: string[]) => {
      const formula = (block ?? dollars ?? inLine ?? single)!.trim();
      if (!formula) return found;
      this.#formulas.push({ source: found, formula, isBlock: (block ?? dollars) !== undefined });
      return `${mark}${this.#formulas.length - 1}${mark}`;
    });
    const options = { extensions: [gfm({ singleTilde: false })], mdastExtensions: [gfmFromMarkdown()] };
    this.blocks = this.#read(fromMarkdown(this.#source, options));
  }

  #read(node: Nodes): Node[] {
    switch (node.type) {
      case 'root':
        return node.children.flatMap((child) => this.#read(child));
      case 'paragraph':
        return [this.#formulaAlone(node) ?? paragraphNode({ delta: this.#textIn(node) })];
      case 'heading':
        return [this.#textBlock('heading', this.#textIn(node), { level: node.depth })];
      case 'blockquote':
        // Only paragraphs turn into quotes. Lists, code and the like come out as blocks of their
        // own, and a quote within a quote ends up on the same level.
        return node.children
          .flatMap((child) => this.#read(child))
          .map((block) => (block.type === 'paragraph' ? block.copyWith({ type: 'quote' }) : block));
      case 'code': {
        const language = node.lang ? { language: node.lang } : {};
        return [this.#textBlock('code', new Delta().insert(this.#written(node.value)), language)];
      }
      case 'thematicBreak':
        return [new Node({ type: 'divider' })];
      case 'list':
        return this.#readList(node);
      case 'table':
        return this.#readTable(node);
      default:
        return [paragraphNode({ text: this.#sourceOf(node) })];
    }
  }

  #readList({ ordered, start, children }: List): Node[] {
    const type = ordered ? 'numbered_list' : 'bulleted_list';
    return children.map((item, index) => {
      // Only the first item carries a number, and only when it isn't 1: a list from 4 gives
      // `number: 4` to its first item and nothing to the next.
      const isStart = index === 0 && ordered && typeof start === 'number' && start !== 1;
      return this.#readItem(item, type, isStart ? { number: start } : {});
    });
  }

  #readItem({ checked, children }: ListItem, type: string, attributes: { number?: number }): Node {
    const [first, ...others] = children;
    // A leading paragraph becomes the item's own text. An item that begins with something else,
    // such as code, gets an empty text and keeps all its content beneath.
    const hasText = first?.type === 'paragraph';
    const text = hasText ? this.#textIn(first) : new Delta();
    const beneath = (hasText ? others : children).flatMap((child) => this.#read(child));
    const item =
      typeof checked === 'boolean'
        ? this.#textBlock('todo_list', text, { checked })
        : this.#textBlock(type, text, attributes);
    item.insertAll(beneath);
    return item;
  }

  #readTable({ children }: Table): Node[] {
    const rows = children.map((row) =>
      row.children.map((cell) => [paragraphNode({ delta: this.#textIn(cell) })]),
    );
    const table = tableOf(rows);
    return table ? [table] : rows.map(rowAsLine);
  }

  #textBlock(type: string, delta: Delta, attributes: object): Node {
    return new Node({ type, attributes: { delta: delta.toJson(), ...attributes } });
  }

  /** A formula that was written on lines of its own. */
  #formulaAlone(paragraph: Nodes): Node | null {
    // Needs the source with its placeholders still in it. Only `$$` and `\[` make a block; a lone
    // `$a^2$` stays a formula within a text.
    const [, index] = new RegExp(`^${held.source}$`).exec(this.#sourceOf(paragraph, false).trim()) ?? [];
    const found = index ? this.#formulas[Number(index)] : null;
    if (!found?.isBlock) return null;
    return new Node({ type: 'math_equation', attributes: { formula: found.formula } });
  }

  #textIn(node: Nodes): Delta {
    // Split before formulas are put back: a formula over several lines is a single placeholder to
    // the parser, so the indexes agree with its line numbers. Each line is then restored, as its
    // width has to be that of the written text. Unwrapping changes the tree in place and must come
    // before the text is read from it.
    const lines = this.#sourceOf(node, false).split('\n');
    unwrapLines(
      node,
      lines.map((line) => this.#written(line)),
    );
    const text = new Delta();
    for (const { insert, attributes } of textIn(node, this.#source).operations.filter(isInsert)) {
      if (attributes?.code) {
        text.insert(this.#written(insert), attributes);
        continue;
      }
      // Each second part is the number of a formula.
      insert.split(held).forEach((part, index) => {
        if (index % 2 === 0) text.insert(part, attributes);
        else text.insert(objectLetter, { ...attributes, formula: this.#formulas[Number(part)]!.formula });
      });
    }
    return text;
  }

  #written(text: string): string {
    return text.replace(held, (_, index) => this.#formulas[Number(index)]!.source);
  }

  #sourceOf({ position }: Nodes, isWritten = true): string {
    const source = this.#source.slice(position?.start.offset, position?.end.offset);
    return isWritten ? this.#written(source) : source;
  }
}
