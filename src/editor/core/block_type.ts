import type { Attributes } from './attributes.ts';
import type { Caret } from './caret.ts';
import type { EditorState } from './editor_state.ts';
import type { HtmlNode } from './html_node.ts';
import type { KeyCommand } from './key_command.ts';
import type { Node } from './node.ts';
import type { Transaction } from './transaction.ts';

/**
 * All that is true of a kind of block wherever it is: on a screen, in an export, or in a document that
 * nobody looks at. What draws it stands beside its record, never in it.
 */
export type BlockType = {
  /** Names it in stored documents. */
  readonly type: string;
  /** Whether it holds a text of its own. */
  readonly hasText: boolean;
  /** Whether other blocks may stand beneath its own content. Where not, an edit lets them follow it. */
  readonly takesChildren: boolean;
  /** Whether it is only there for the blocks in it. The caret never stands in a frame itself. */
  readonly isFrame?: boolean;
  /** Whether its text runs over several lines, as code does: line breaks then stay in it. */
  readonly isMultiline?: boolean;
  /** Whether it can stand beneath its neighbour, as the items of a list do. */
  readonly isIndentable?: boolean;
  /** Whether neighbours of its kind are a list: a screen reader then says so, and counts them. */
  readonly isListItem?: boolean;
  /** What a new item of its list has besides a text. Without it a new line beside the block is a paragraph. */
  readonly newItem?: Attributes;
  /** The attribute of a list's first item that counts for the whole list, such as the number that it begins with. */
  readonly listBegins?: string;
  /** Whether it goes beneath an item of a numbered list when it is added behind that, so that the list counts on. */
  readonly joinsStep?: boolean;
  /** Whether its text can be told which way to run. */
  readonly hasTextDirection?: boolean;
  /** The attribute that folds away what stands beneath it while it is true. */
  readonly foldedBy?: string;
  /** The attribute that makes other kinds of it, as its level does of a heading. */
  readonly variedBy?: string;
  /** Whether a stored block has what it needs beside its text. One that lacks it is shown as not supported. */
  readonly validate?: (node: Node) => boolean;
  /**
   * What signs at the start of a line make of it, given with the one that has just been typed: "- " or
   * "---". Answers with the block's attributes, or with null when they mean nothing to it.
   */
  readonly fromSigns?: (signs: string, line: Node) => Attributes | null;
  /** What an address makes of an empty line when it is all that is pasted there: the block's attributes. */
  readonly fromAddress?: (address: string) => Attributes;
  /** What Enter does in it; false leaves the key to what it does everywhere: it begins a paragraph. */
  readonly enter?: (state: EditorState, caret: Caret) => boolean;
  /** Whether Backspace at its start first makes it a paragraph, before it joins the block above. */
  readonly backspaceMakesParagraph?: boolean;
  /** Where its children stand side by side in rows, as the cells of a table do. */
  readonly grid?: CellGrid;
  /** The id of what it shows from elsewhere, such as of a table that is a page of its own. */
  readonly shows?: (node: Node) => string;
  /** Whether the person who pastes the block has that, too. Otherwise they get what other programs do. */
  readonly isThere?: (node: Node) => Promise<boolean>;
  /** Keys that mean something of their own in it. They are tried before all others. */
  readonly commands?: readonly KeyCommand[];
} & WrittenForms;

/**
 * What a block's cells have in common: each keeps its blocks to itself, mostly a single one. No edit joins its text
 * with one outside, or takes a single cell away.
 */
type CellGrid = {
  /** The cells row by row, as people see them; null where a stored block lacks one. */
  readonly rowsOf: (block: Node) => CellRows;
  /** A whole block of its own that looks like this one and has these cells, such as those that are copied. */
  readonly withRows: (block: Node, rows: CellRows) => Node;
  /**
   * Fills the block's own cells with the contents of others, from the place on, and puts the caret behind them. Where
   * there are too few cells, the table grows.
   */
  readonly putCells: (transaction: Transaction, block: Node, place: CellPlace, cells: CellRows) => void;
};

/** Counted from 0. */
export type CellPlace = { readonly column: number; readonly row: number };

export type CellRows = readonly (readonly (Node | null)[])[];

/**
 * How a kind of block is written for other programs. What isn't said is its text alone. What stands beneath
 * the block follows in any case.
 */
export type WrittenForms = {
  /** What begins it in Markdown where it is an item of a list or a quote: "* " or "> ". Its lines stand behind that. */
  readonly markdownSign?: (node: Node) => string;
  /** Its lines in Markdown, around its text. */
  readonly toMarkdown?: (text: string, node: Node) => string;
  /** Around its text and the blocks beneath it. Neighbouring lists of one kind become one by themselves. */
  readonly toHtml?: (text: readonly HtmlNode[], beneath: readonly HtmlNode[], node: Node) => HtmlNode[];
  /** What people write before it in a mail or a chat, where it is an item of a list: "•" or "3.". */
  readonly plainSign?: (node: Node) => string;
  /** For a block whose words aren't its text. */
  readonly toPlainText?: (node: Node) => string;
  /** The rows of a table that the block shows without having cells, as texts. The first has the columns' names. */
  readonly toRows?: (node: Node) => readonly (readonly string[])[] | undefined;
  /**
   * Reads what the block shows from elsewhere, before it is written in any of these forms. The signal aborts that when
   * it takes too long. Returns a message for the person when something is missing.
   */
  readonly readForms?: (node: Node, signal?: AbortSignal) => Promise<string | undefined>;
};
