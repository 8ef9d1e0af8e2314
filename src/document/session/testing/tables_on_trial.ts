/*
 * Performs table actions on real document sessions and a local core, and keeps a model of the
 * expected outcome beside them. Editor steps go through `#edit`, `undo` or `redo` to `#change`,
 * which decides whether an arriving block takes over its table or gets a copy; the other actions
 * ask the core first and then adjust the model. A table lives where its `home` lives, and the
 * notes of a row live where their table does, so `stateOf` climbs from text to table to text.
 * `differences` waits for everything to be stored before it reads the core.
 */
import { send } from '~/bridge/dispatch.ts';
import type { CoreEvent, RequestOf } from '~/bridge/protocol/events.ts';
import { type Attributes, copyAttributes } from '~/editor/core/attributes.ts';
import { createTransaction } from '~/editor/core/editor_state.ts';
import { Node } from '~/editor/core/node.ts';
import { nodesBetween } from '~/editor/core/node_iterator.ts';
import type { Transaction } from '~/editor/core/transaction.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import type { LocalCore } from '../../../../local_core/local_core.ts';
import { type DocumentSession, joinDocument } from '../document_session.ts';
import { noteMaker } from '../shown_tables.ts';

/** A table as people see it. */
interface Table {
  /**
   * In the order of the view: an index here also picks the row in the core's answer.
   */
  rows: Row[];
  /** The text below which it lies. */
  home: Text;
  /** It went to the trash by itself. */
  isTakenBack: boolean;
}

interface Row {
  readonly label: string;
  /**
   * Absent until somebody opens them.
   */
  notes?: Text;
}

interface Block {
  /**
   * Replaced by the document's own node after an edit and whenever the text is opened.
   */
  node: Node;
  table: Table;
  /** It shows the rows of a table that has another view. */
  readonly isLinked: boolean;
  /** The table was made for it. */
  isMaker: boolean;
}

/** A page, or the notes of a row. */
export interface Text {
  /** Empty for the copied notes of a row, until they are opened. */
  id: string;
  /**
   * In order of arrival, not as on the page, where new blocks go to the top.
   */
  blocks: Block[];
  /**
   * Its own state only. Notes can be in the trash or gone through their table, which `stateOf`
   * takes into account.
   */
  state: 'there' | 'inTrash' | 'gone';
  /**
   * The table to whose rows these notes belong; undefined for a page.
   */
  readonly owner: Table | undefined;
  session: DocumentSession | undefined;
  close: () => Promise<void>;
  readonly done: Step[];
  readonly undone: Step[];
}

/**
 * Holds the block objects themselves, so a block that comes back by undo or redo still has the
 * table it was last given.
 */
interface Step {
  readonly added: readonly Block[];
  readonly removed: readonly Block[];
}

export interface Clip {
  readonly attributes: Attributes;
  readonly table: Table;
  readonly isLinked: boolean;
}

/** No two rows are called alike, also of several trials in one store. */
let written = 0;

/**
 * Does what people do with tables in texts, with the app's own sessions, and keeps beside it what they then expect.
 * `differences` compares the two.
 */
export class TablesOnTrial {
  /**
   * Grows only: a text that is gone stays here and is told apart by its state.
   */
  readonly texts: Text[] = [];
  readonly #core: LocalCore;
  readonly #workspaceId: string;
  /** Also those that no text shows any more. */
  readonly #made: Table[] = [];

  constructor(core: LocalCore, workspaceId: string) {
    this.#core = core;
    this.#workspaceId = workspaceId;
  }

  /** The texts that somebody can write in. */
  get open(): Text[] {
    return this.texts.filter((text) => text.session && stateOf(text) === 'there');
  }

  /**
   * Pages alone, as notes are in the trash only along with their table.
   */
  get inTrash(): Text[] {
    return this.texts.filter(({ owner, state }) => !owner && state === 'inTrash');
  }

  /** Whether somebody can write in its table. */
  isWhole = ({ table }: Block): boolean => !isGone(table) && table.rows.length > 0;

  /** Whether its table is among those that people can choose. */
  canBeLinked = ({ table, isLinked }: Block): boolean =>
    !isLinked && !table.isTakenBack && stateOf(table.home) === 'there';

  async page(): Promise<Text> {
    const text = this.#add(undefined);
    await this.#open(text, (await ask('CreateView', { parentViewId: this.#workspaceId })).id);
    return text;
  }

  /** Opens the notes of a row. */
  async notes(block: Block, index: number): Promise<Text> {
    // The model's row and the stored one are matched by index, so both lists must have the same
    // order.
    const row = block.table.rows[index]!;
    if (row.notes) return row.notes;
    const { rows } = await ask('GetDatabase', { value: viewIn(block) });
    await ask('CreateOrphanView', { viewId: rows[index]!.documentId });
    row.notes = this.#add(block.table);
    await this.#open(row.notes, rows[index]!.documentId);
    return row.notes;
  }

  async newTable(text: Text): Promise<Block> {
    const view = await ask('CreateView', { parentViewId: text.id, layout: ViewLayoutPB.Grid });
    // A new grid is expected to start with three blank rows; `#labelsIn` reads a row without a
    // primary cell as an empty label, too.
    const rows = ['', '', ''].map((label) => ({ label }));
    const table = { rows, home: text, isTakenBack: false };
    this.#made.push(table);
    return this.#insertNew(text, view, table, false);
  }

  async newLink(text: Text, to: Block): Promise<Block> {
    const { value: database_id } = await ask('GetDatabaseId', { value: viewIn(to) });
    const view = await ask('CreateView', {
      parentViewId: viewIn(to),
      layout: ViewLayoutPB.Grid,
      meta: { database_id },
    });
    // The link shares the table object, so a row written through either block is expected in both.
    return this.#insertNew(text, view, to.table, true);
  }

  async write(block: Block): Promise<void> {
    const label = `Row ${++written}`;
    const viewId = viewIn(block);
    const { id: rowId } = await ask('CreateRow', { viewId });
    const { id: fieldId } = await ask('GetPrimaryField', { value: viewId });
    await ask('UpdateCell', { viewId, rowId, fieldId, cellChangeset: label });
    // A new row is expected at the end of the view.
    block.table.rows.push({ label });
  }

  copy({ node, table, isLinked }: Block): Clip {
    // The table goes along by reference. Whether a paste needs a copy of it is decided when the
    // block arrives.
    return { attributes: copyAttributes(node.attributes), table, isLinked };
  }

  cut(text: Text, block: Block): Clip {
    const clip = this.copy(block);
    // The table keeps its home though no block may show it now. A later paste then takes it over
    // instead of copying it.
    this.#edit(text, [], [block]);
    return clip;
  }

  /** Over the `replaced` blocks, which go in the same step. */
  paste(text: Text, clip: Clip, replaced: readonly Block[] = [], isInList = false): Block {
    const table = new Node({ type: 'grid', attributes: copyAttributes(clip.attributes) });
    const node = isInList ? new Node({ type: 'toggle_list', children: [table] }) : table;
    const block = { node, table: clip.table, isLinked: clip.isLinked, isMaker: false };
    this.#edit(text, [block], replaced);
    return block;
  }

  undo(text: Text): void {
    const step = text.done.pop();
    if (!step) return;
    text.undone.push(step);
    text.session!.editorState.undoManager.undo();
    // The step is turned round: what it removed arrives, and what it added goes.
    this.#change(text, step.removed, step.added, true);
  }

  redo(text: Text): void {
    const step = text.undone.pop();
    if (!step) return;
    text.done.push(step);
    text.session!.editorState.undoManager.redo();
    this.#change(text, step.added, step.removed, false);
  }

  /** As in another tab, or after a reload: nothing can be undone there. */
  async openAgain(): Promise<void> {
    // Sessions are closed below, so their changes have to be stored first.
    await this.settled();
    for (const text of this.texts) {
      if (!text.session || stateOf(text) === 'gone') continue;
      await text.close();
      await this.#open(text, text.id);
      text.done.length = 0;
      text.undone.length = 0;
    }
  }

  /** Into another text's place in the tree of pages. */
  async move(block: Block, to: Text): Promise<void> {
    // A table can't move into the notes of its own rows: its home would lie within itself, and
    // `stateOf` would never reach a page.
    if (block.isLinked || liesIn(to, block.table) || stateOf(block.table.home) !== 'there') return;
    await ask('MoveNestedView', { viewId: viewIn(block), newParentId: to.id });
    block.table.home = to;
  }

  async delete(page: Text): Promise<void> {
    await ask('DeleteView', { items: [page.id] });
    // Set before the search below, so that this page doesn't count as a place that is still there.
    page.state = 'inTrash';
    for (const table of this.#tables()) {
      if (table.home !== page || table.isTakenBack) continue;
      // A table shown on page A but moved to page B goes back to A when B is deleted. Without such
      // a text it stays with the page in the trash.
      table.home = this.#textsShowing(table).find((text) => stateOf(text) === 'there') ?? page;
    }
  }

  async restore(page: Text): Promise<void> {
    await ask('RestoreTrashItem', { id: page.id });
    page.state = 'there';
    // What it shows comes along, be it in the trash with another page.
    for (const table of this.#tables()) {
      if (table.isTakenBack || stateOf(table.home) !== 'inTrash') continue;
      // The restored page already counts as there, so it can become the home of a table that it
      // shows.
      table.home = this.#textsShowing(table).find((text) => stateOf(text) === 'there') ?? table.home;
    }
  }

  async deleteForGood(page: Text): Promise<void> {
    await ask('PermanentlyDeleteTrashItem', { items: [{ id: page.id }] });
    this.#lose(page);
  }

  async deleteRow(block: Block, index: number): Promise<void> {
    // Asked before the deletion, while the index still fits the stored rows.
    const { rows } = await ask('GetDatabase', { value: viewIn(block) });
    await ask('DeleteRow', { viewId: viewIn(block), rowId: rows[index]!.id });
    const [row] = block.table.rows.splice(index, 1);
    if (row?.notes) this.#lose(row.notes);
  }

  async duplicate(page: Text): Promise<Text> {
    await ask('DuplicateView', { id: page.id });
    const { views } = await ask('ReadCurrentWorkspace');
    // The copy is expected right behind its original.
    const copy = views[views.findIndex(({ id }) => id === page.id) + 1]!;
    // The model is copied before the session opens, because `#open` looks up the nodes of the
    // blocks that are in the text by then.
    const text = copyAll((copies) => this.#copyText(page, undefined, copies));
    await this.#open(text, copy.id);
    await this.settled();
    return text;
  }

  async duplicateRow(block: Block, index: number): Promise<void> {
    const viewId = viewIn(block);
    await ask('DuplicateRow', {
      viewId,
      rowId: (await ask('GetDatabase', { value: viewId })).rows[index]!.id,
    });
    const { label, notes } = block.table.rows[index]!;
    // The copy goes right below the original and keeps its label, so a label can occur more than
    // once.
    block.table.rows.splice(index + 1, 0, {
      label,
      ...(notes && { notes: copyAll((copies) => this.#copyText(notes, block.table, copies)) }),
    });
    await this.settled();
  }

  /** Everything is stored, each block has its table, and the notes of copied rows are open. */
  async settled(): Promise<void> {
    for (const { session } of this.texts) await session?.saveQueue.whenEmpty();
    // Copied notes have no session yet, and their id is still empty.
    const isNew = (text: Text) => !text.session && stateOf(text) !== 'gone';
    for (const { blocks, session } of this.texts) {
      // Until a copied text is open, its blocks are those of the original.
      if (!session) continue;
      // The session is read when the loop gets to a text, so notes opened for an earlier text have
      // theirs by then, and copied notes within them open in the same pass.
      for (const block of blocks) {
        const { rows } = block.table;
        if (!rows.some(({ notes }) => notes && isNew(notes)) || !viewIn(block)) continue;
        const stored = (await ask('GetDatabase', { value: viewIn(block) })).rows;
        for (const [index, { notes }] of rows.entries()) {
          if (notes && isNew(notes)) await this.#open(notes, stored[index]!.documentId);
        }
      }
    }
  }

  /** What people would miss, or find where it doesn't belong. */
  async differences(): Promise<string[]> {
    await this.settled();
    const found: string[] = [];
    // Together the two maps check that a table and its view belong to each other alone: one table
    // with two views, or one view for two tables, is reported.
    const viewOf = new Map<Table, string>();
    const tableOf = new Map<string, Table>();
    for (const text of this.texts) {
      if (stateOf(text) === 'gone' || !text.session) continue;
      const { blocks } = await ask('GetDocumentData', { documentId: text.id });
      for (const { node, table, isLinked } of text.blocks) {
        const stored = JSON.parse(blocks[node.id]?.data ?? '{}').view_id;
        if (stored !== node.attributes.view_id) found.push(`${node.id} is stored with another table`);
        // It may have been in the trash by itself, and keeps the rows.
        if (isLinked && isGone(table)) continue;
        // Read through the stored view, so the comparison covers what a reload would show.
        const labels = this.#labelsIn(stored);
        // For a table that is gone, the view itself must be missing, which `#labelsIn` answers
        // with undefined.
        const expected = isGone(table) ? undefined : table.rows.map(({ label }) => label);
        // Compared as text, in order: three blank rows give ",," on both sides.
        if (String(labels) !== String(expected)) found.push(`${node.id} has ${labels}, not ${expected}`);
        // A link has a view of its own, so it would break the rule of one view for one table.
        if (isLinked || isGone(table)) continue;
        if ((viewOf.get(table) ?? stored) !== stored) found.push(`${node.id} has lost its table`);
        if ((tableOf.get(stored) ?? table) !== table) found.push(`${node.id} has somebody else's table`);
        // At the first sighting the fallbacks above make both checks pass; from here on later
        // blocks are measured against this pair.
        viewOf.set(table, stored);
        tableOf.set(stored, table);
      }
    }
    return [...found, ...this.#lostRows()];
  }

  /** Those of all tables that nobody has deleted, seen or not. */
  #lostRows(): string[] {
    // Read across all databases, so rows are found even if no block shows their table.
    const stored = this.#core.store!.column<string>(
      'SELECT content FROM cells JOIN fields ON fields.key = field WHERE is_primary',
    );
    const left = new Map<string, number>();
    for (const label of stored) left.set(label, (left.get(label) ?? 0) + 1);
    // A copy that was taken back at once was never made.
    const tables = this.#made.filter((table) => !isGone(table) && !table.isTakenBack);
    const rows = tables.flatMap((table) => table.rows);
    // Each expected row uses up one stored label. If "Row 5" is stored once but expected in a
    // table and its copy, the count goes 1, 0, -1 and the second is reported. Blank rows can't be
    // told apart and are passed over.
    return rows.flatMap(({ label }) => {
      if (!label) return [];
      left.set(label, (left.get(label) ?? 0) - 1);
      return left.get(label)! < 0 ? [`${label} is lost`] : [];
    });
  }

  #add(owner: Table | undefined): Text {
    const text: Text = {
      id: '',
      blocks: [],
      state: 'there',
      owner,
      session: undefined,
      close: async () => {},
      done: [],
      undone: [],
    };
    // Listed at once, but not among the `open` texts before it has a session.
    this.texts.push(text);
    return text;
  }

  async #open(text: Text, id: string): Promise<void> {
    const { opening, leave } = joinDocument(id);
    const opened = await opening;
    if (opened.kind === 'failure') throw new Error(opened.failure.msg);
    text.id = id;
    text.session = opened.value;
    text.close = leave;
    // A newly opened document has new node objects, so each block is tied to its node again by id;
    // later edits need the nodes of this session.
    const nodes = [...nodesBetween(opened.value.editorState.document.root)];
    // The blocks of a copy keep their ids.
    for (const block of text.blocks) block.node = nodes.find((node) => node.id === block.node.id)!;
  }

  #insertNew(text: Text, view: { id: string; parentViewId: string }, table: Table, isLinked: boolean): Block {
    const attributes = { view_id: view.id, parent_id: view.parentViewId };
    const block = { node: new Node({ type: 'grid', attributes }), table, isLinked, isMaker: true };
    this.#edit(text, [block], []);
    // After the edit, because `#edit` replaces the block's node with the one in the document.
    noteMaker(block.node);
    return block;
  }

  /** One step of the editor. */
  #edit(text: Text, added: readonly Block[], removed: readonly Block[]): void {
    const { editorState } = text.session!;
    const transaction: Transaction = createTransaction(editorState);
    for (const { node } of removed) transaction.deleteNode(node);
    for (const { node } of added) transaction.insertNode([0], node);
    // Sealed on both sides to keep this edit apart from its neighbours: `undo` takes one `Step`
    // for each call of the undo manager, and the two histories must stay in line.
    editorState.undoManager.seal();
    editorState.apply(transaction);
    editorState.undoManager.seal();
    for (const block of added) {
      const node = editorState.getNodeAtPath([0])!;
      // A table pasted in a list is the first child of the inserted node; a bare grid has no child
      // and is the node itself.
      block.node = node.childAt(0) ?? node;
    }
    text.done.push({ added, removed });
    text.undone.length = 0;
    this.#change(text, added, removed, false);
  }

  #change(text: Text, added: readonly Block[], removed: readonly Block[], isUndo: boolean): void {
    // Removed blocks go first. A table pasted over its own last block is then shown nowhere, so it
    // is taken over and not copied.
    text.blocks = text.blocks.filter((block) => !removed.includes(block));
    for (const block of added) this.#arrive(text, block);
    for (const { table, isMaker, isLinked } of removed) {
      const isOwn = isMaker && !isLinked && table.home === text;
      // Only undoing the block that the table was made for takes it back, and only if no other
      // text shows it, not even by a link. A redo clears this again in `#arrive`.
      if (isUndo && isOwn && this.#textsShowing(table, true).length === 0) table.isTakenBack = true;
    }
  }

  #arrive(text: Text, block: Block): void {
    const { table, isLinked } = block;
    // The block keeps its table as it is if it is a link, if the table is gone, or if the text
    // belongs to the table's own rows.
    if (!isLinked && !isGone(table) && !liesIn(text, table)) {
      if (this.#textsShowing(table).length > 0) {
        // Only the block gets the copy. The clip still refers to the original, so the next paste
        // copies that again.
        block.table = copyAll((copies) => this.#copyTable(table, text, copies));
        block.isMaker = true;
      } else {
        table.home = text;
        table.isTakenBack = false;
      }
    }
    // Added last, or the search above would find the arriving block itself and copy every table.
    text.blocks.push(block);
  }

  #copyText(original: Text, owner: Table | undefined, copies: Copies): Text {
    const copy = this.#add(owner);
    // New block objects, but with the original's nodes until the copy is opened.
    copy.blocks = original.blocks.map((block) => ({ ...block, isMaker: false }));
    for (const block of copy.blocks) {
      const { table, isLinked } = block;
      // The table of a link may be copied later in this run, so links wait for `copyAll`.
      if (isLinked) copies.links.push(block);
      else if (copies.tables.has(table)) block.table = copies.tables.get(table)!;
      else if (!isGone(table) && !liesIn(original, table)) block.table = this.#copyTable(table, copy, copies);
    }
    // What lies below it comes along, also where only another text shows it.
    for (const table of this.#tables()) {
      const isBelow = table.home === original && !table.isTakenBack;
      if (isBelow && !copies.tables.has(table)) this.#copyTable(table, copy, copies);
    }
    return copy;
  }

  #copyTable(table: Table, home: Text, copies: Copies): Table {
    const copy: Table = { rows: [], home, isTakenBack: false };
    this.#made.push(copy);
    // Noted before the rows are copied: notes that show this very table then find the copy, and
    // the recursion ends.
    copies.tables.set(table, copy);
    copy.rows = table.rows.map(({ label, notes }) => ({
      label,
      ...(notes && { notes: this.#copyText(notes, copy, copies) }),
    }));
    return copy;
  }

  /** Deletes a text with what lies below it, but for tables that another text shows. */
  #lose(lost: Text): void {
    // Gathered before the text is lost, to leave out tables that were gone already.
    const tables = [...this.#tables()].filter((table) => !isGone(table));
    lost.state = 'gone';
    // Repeated until nothing changes, as one rescue can allow another. If table T moves to a page
    // that shows it, the notes of its rows are back, and a table shown in those notes can be
    // rescued in the next round.
    for (let isDone = false; !isDone; ) {
      isDone = true;
      for (const table of tables) {
        const text = isGone(table) && this.#textsShowing(table).find((each) => stateOf(each) !== 'gone');
        if (!text || stateOf(table.home) !== 'gone' || table.home === text) continue;
        table.home = text;
        isDone = false;
      }
    }
  }

  #tables(): Set<Table> {
    return new Set(this.texts.flatMap(({ blocks }) => blocks.map(({ table }) => table)));
  }

  /**
   * Notes within the table itself don't count, or a table could keep itself alive.
   */
  #textsShowing(table: Table, orALink = false): Text[] {
    return this.texts.filter(
      (text) =>
        stateOf(text) !== 'gone' &&
        !liesIn(text, table) &&
        text.blocks.some((block) => block.table === table && (orALink || !block.isLinked)),
    );
  }

  #labelsIn(viewId: string): string[] | undefined {
    const { store } = this.#core;
    const key = store!.value<number>('SELECT key FROM database_views WHERE id = ?', viewId);
    // Undefined means that the view isn't stored; a table without rows gives an empty list.
    if (key === undefined) return undefined;
    return store!.column(
      `SELECT coalesce(content, '') FROM row_order JOIN rows ON rows.key = row_order.row
       JOIN fields ON fields.database = rows.database AND is_primary
       LEFT JOIN cells ON cells.field = fields.key AND cells.row = rows.key WHERE view = ? ORDER BY place`,
      key,
    );
  }
}

interface Copies {
  readonly tables: Map<Table, Table>;
  readonly links: Block[];
}

/** A further view of a table that is copied, too, shows the copy. */
function copyAll<Copy>(copy: (copies: Copies) => Copy): Copy {
  // One record for the whole run, shared by all nested copies.
  const copies: Copies = { tables: new Map(), links: [] };
  const made = copy(copies);
  // A link to a table outside the copied text finds no copy and keeps showing the original.
  for (const link of copies.links) link.table = copies.tables.get(link.table) ?? link.table;
  return made;
}

/**
 * A table taken back is in the trash, even when its home is gone.
 */
const isGone = ({ home, isTakenBack }: Table): boolean => !isTakenBack && stateOf(home) === 'gone';

function stateOf({ state, owner }: Text): Text['state'] {
  if (state === 'gone' || !owner) return state;
  // Notes with state "there" whose table lies on a page in the trash are in the trash, too,
  // however deep they are nested.
  return owner.isTakenBack ? 'inTrash' : stateOf(owner.home);
}

/**
 * Climbs from table to home, so notes within notes also lie in the outer table.
 */
const liesIn = ({ owner }: Text, table: Table): boolean =>
  owner !== undefined && (owner === table || liesIn(owner.home, table));

const viewIn = ({ node }: Block): string => node.attributes.view_id as string;

async function ask<Event extends CoreEvent>(event: Event, request?: RequestOf<Event>) {
  const answer = await (send as (event: Event, request: unknown) => ReturnType<typeof send<Event>>)(
    event,
    request,
  );
  // A refused request ends the trial here, before the model is changed to expect its effect.
  if (answer.kind === 'failure') throw new Error(`${event}: ${answer.failure.msg}`);
  return answer.value;
}
