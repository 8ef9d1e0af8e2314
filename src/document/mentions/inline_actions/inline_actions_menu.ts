import { equals } from '~/base/equals.ts';
import { ServiceKey, services } from '~/base/services.ts';
import { SettableState } from '~/base/store.ts';
import { send } from '~/bridge/dispatch.ts';
import { caretIn } from '~/editor/core/caret.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { insertNewLine } from '~/editor/core/insert_new_line.ts';
import type { Node } from '~/editor/core/node.ts';
import { caretAt, position } from '~/editor/core/selection.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import { leaveToNotifyKey } from '~/notifications/leave_to_notify.ts';
import { readAllViews } from '~/workspace/views/use_all_views.ts';
import { isInDocument } from '../../block_actions/run_block_action.ts';
import { documentIdKey } from '../../session/document_session.ts';
import { insertInLine } from '../insert_in_line.ts';
import { type Mention, mentionAttributes } from '../mention.ts';
import { findInlineActions, type InlineActionsMenuItem, type InlineActionsResult } from './inline_actions.ts';

export interface ShownMenu {
  /** Where the sign stands on the screen that has opened it. */
  readonly place: DOMRect;
  /** The letters behind it that the groups fit. */
  readonly query: string;
  readonly groups: readonly InlineActionsResult[];
  /** Undefined while nothing fits. */
  readonly selected: InlineActionsMenuItem | undefined;
}

export const itemsOf = ({ groups }: Pick<ShownMenu, 'groups'>): readonly InlineActionsMenuItem[] =>
  groups.flatMap(({ results }) => results);

const itemAt = (groups: readonly InlineActionsResult[], steps: number) => {
  const items = itemsOf({ groups });
  return items[Math.max(0, Math.min(steps, items.length - 1))];
};

/** What somebody types for a mention: its sign, and the letters behind it. */
interface Typed {
  readonly node: Node;
  start: number;
  readonly signLength: number;
  /** How many letters follow. They stay what they are. */
  readonly behind: number;
}

/** The sign included. */
const lengthOf = ({ node, start, behind }: Typed): number => node.delta!.length - behind - start;

/** After so many letters that fit nothing, nobody wants a mention any more. */
const mostFruitless = 20;

/**
 * The list beside the caret from which people with real keys choose a mention. They go on writing in the text: the
 * list follows, and takes only the keys that move through it.
 */
export class InlineActionsMenu {
  /** Null while it is closed. */
  readonly shown = new SettableState<ShownMenu | null>(null);
  readonly #state: EditorState;
  #typed: Typed | null = null;
  #query: string | undefined;
  /** How many letters there were when something last fitted them. */
  #fitting = 0;
  /** Steps that keys have made through a list that isn't there yet. */
  #ahead = 0;
  /** For which Enter was pressed before anybody knew what fits. */
  readonly #waiting = new Set<Typed>();
  #isReplacing = false;
  /** The latest search, until it has answered. */
  #searching: Promise<readonly InlineActionsResult[]> | undefined;

  constructor(state: EditorState) {
    this.#state = state;
  }

  /** Answers with the end of it. */
  attach(): () => void {
    const stops = [
      this.#state.services.put(inlineActionsMenuKey, this),
      this.#state.selectionNotifier.subscribe(() => this.#follow()),
    ];
    return () => {
      this.close();
      for (const stop of stops) stop();
    };
  }

  /** Called when the last letter of the sign is about to be typed. */
  open(node: Node, start: number, signLength: number): void {
    const caret = start + signLength - 1;
    this.#typed = { node, start, signLength, behind: node.delta!.length - caret };
    this.#query = undefined;
    this.#fitting = 0;
  }

  close(): void {
    this.#typed = null;
    this.#searching = undefined;
    if (this.shown.state) this.shown.state = null;
  }

  /** Whether it has taken the key. */
  press(key: string, isShifted: boolean): boolean {
    if (!this.#typed) return false;
    switch (key) {
      case 'ArrowUp':
        this.#move(-1);
        return true;
      case 'ArrowDown':
        this.#move(1);
        return true;
      case 'Tab':
        this.#move(isShifted ? -1 : 1);
        return true;
      case 'Escape':
        this.close();
        return true;
      case 'Enter':
        return this.#enter(this.#typed);
      default:
        return false;
    }
  }

  /** Called inside the tap or the key press, in which alone a device can be asked for leave to notify. */
  choose({ mention }: InlineActionsMenuItem): void {
    if (mention.type === 'date' && mention.reminderOption !== 'none') {
      void services.get(leaveToNotifyKey).ask();
    }
    const typed = this.#typed;
    this.close();
    if (typed) this.#replace(typed, lengthOf(typed), mention);
  }

  /**
   * Whoever types fast means what fits all letters, and it may take a moment until that is known. What is typed
   * meanwhile follows the mention, or stands in the new line if there is none.
   */
  #enter(typed: Typed): boolean {
    const { state: shown } = this.shown;
    if (shown?.selected && shown.query === this.#query) {
      this.choose(shown.selected);
      return true;
    }
    const searching = this.#searching;
    const length = lengthOf(typed);
    const ahead = this.#ahead;
    this.close();
    this.#waiting.add(typed);
    void searching?.then((groups) => {
      this.#waiting.delete(typed);
      this.#replace(typed, length, itemAt(groups, ahead)?.mention);
    });
    return searching !== undefined;
  }

  /**
   * Puts the mention in the place of what was typed for it; without one a new line begins behind that. Whoever has
   * gone on meanwhile stays where he is.
   */
  #replace({ node, start }: Typed, length: number, mention: Mention | undefined): void {
    const state = this.#state;
    const caret = caretIn(state);
    if (!isInDocument(state, node)) return;
    this.#isReplacing = true;
    const before = node.delta!.length;
    // An undo brings back what was typed for it.
    state.undoManager.seal();
    state.selection = caretAt(node.path, start + length);
    if (mention) insertInLine(state, mentionAttributes(mention), length);
    else insertNewLine(state);
    for (const other of this.#typed ? [this.#typed, ...this.#waiting] : this.#waiting) {
      if (other.node === node && other.start > start) other.start += node.delta!.length - before;
    }
    this.#isReplacing = false;
    if (!caret) return;
    const { path, offset } = state.selection.end;
    const isInLine = caret.node === node;
    state.selection = isInLine
      ? caretAt(path, offset + Math.max(0, caret.offset - start - length))
      : caretAt(caret.node.path, caret.offset);
  }

  #move(step: 1 | -1): void {
    const { state: shown } = this.shown;
    if (!shown?.selected || shown.query !== this.#query) {
      this.#ahead += step;
      return;
    }
    const items = itemsOf(shown);
    const next = items[items.indexOf(shown.selected) + step];
    if (next) this.shown.state = { ...shown, selected: next };
  }

  /** The caret has moved, mostly because something was typed. */
  #follow(): void {
    const typed = this.#typed;
    if (!typed || this.#isReplacing) return;
    const caret = caretIn(this.#state);
    const { node, start, signLength, behind } = typed;
    const from = start + signLength;
    const end = (node.delta?.length ?? 0) - behind;
    const query = node.delta?.toPlainText().slice(from, end) ?? '';
    const isLeft = caret?.node !== node || caret.offset < from || caret.offset > end;
    // A blank right behind the sign makes it a mere sign, as in "1 + 1".
    if (isLeft || /^\s|\n/.test(query)) this.close();
    else if (query !== this.#query) this.#search(typed, query);
  }

  #search(typed: Typed, query: string): void {
    this.#query = query;
    this.#ahead = 0;
    const show = (groups: readonly InlineActionsResult[]) => {
      // Somebody has typed on, or gone away.
      const place =
        this.#searching === searching &&
        this.#state.services
          .get(EditorServiceKeys.geometry)
          ?.caretRect(position(typed.node.path, typed.start));
      if (!place) return;
      const items = itemsOf({ groups });
      const before = this.shown.state;
      // A date that joins the list takes nobody's choice away.
      const chosen = before?.query === query && items.find((item) => equals(item, before.selected));
      this.shown.state = { place, query, groups, selected: chosen || itemAt(groups, this.#ahead) };
      if (items.length > 0) this.#ahead = 0;
    };
    const searching = this.#find(query, show);
    this.#searching = searching;
    void searching.then((groups) => {
      if (this.#searching !== searching) return;
      this.#searching = undefined;
      if (groups.length > 0) this.#fitting = query.length;
      else if (query.length - this.#fitting >= mostFruitless) this.close();
    });
  }

  /** Pages and the next days are there at once. The core takes longer to read a date in the words. */
  async #find(
    query: string,
    show: (groups: readonly InlineActionsResult[]) => void,
  ): Promise<readonly InlineActionsResult[]> {
    const ownId = this.#state.services.get(documentIdKey);
    const views = (await readAllViews()).filter(({ id }) => id !== ownId);
    const search = { query, views, now: new Date() };
    const atOnce = findInlineActions(search);
    show(atOnce);
    const named = query ? await send('QueryDate', { query }) : undefined;
    const namedDate = new Date(named?.kind === 'success' ? named.value.date : '');
    if (Number.isNaN(namedDate.getTime())) return atOnce;
    const all = findInlineActions({ ...search, namedDate });
    show(all);
    return all;
  }
}

export const inlineActionsMenuKey = new ServiceKey<InlineActionsMenu>('the menu of mentions');
