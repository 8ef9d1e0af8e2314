import { ServiceKey, services } from '~/base/services.ts';
import { SettableState } from '~/base/store.ts';
import { enterShortcut } from '~/editor/commands/enter_shortcut.ts';
import { caretIn } from '~/editor/core/caret.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { caretAt, position } from '~/editor/core/selection.ts';
import type { TextDirection } from '~/editor/services/blocks/text_direction.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import { leaveToNotifyKey } from '~/notifications/leave_to_notify.ts';
import { isInDocument } from '../../block_actions/run_block_action.ts';
import { documentIdKey } from '../../session/document_session.ts';
import type { BlockTile } from '../../toolbar/block_tiles.ts';
import { insertInLine } from '../insert_in_line.ts';
import { type Mention, mentionAttributes } from '../mention.ts';
import { findBlocks } from './find_blocks.ts';
import { findMentions } from './find_mentions.ts';
import type { InlineActionsMenuItem, InlineActionsResult } from './inline_actions.ts';
import { MenuSearch } from './menu_search.ts';
import { lengthOf, queryOf, type TypedMention } from './typed_mention.ts';

export interface ShownMenu {
  /** Where the sign stands on the screen that has opened it. */
  readonly place: DOMRect;
  /** Which way the words around it run. */
  readonly direction: TextDirection;
  readonly sign: string;
  readonly groups: readonly InlineActionsResult[];
  /** Undefined while nothing fits, or nothing is chosen. */
  readonly selected: InlineActionsMenuItem | undefined;
}

/** Opens the list of all that can be added. */
export const blockSign = '/';

/** After so many letters that fit nothing, nobody wants a mention or a block any more. */
const mostFruitless = { mention: 20, block: 3 };

/**
 * The list beside the caret from which people with real keys choose a mention. They go on writing in the text: the
 * list follows, and takes only the keys that move through it.
 */
export class InlineActionsMenu {
  /** Null while it is closed. */
  readonly shown = new SettableState<ShownMenu | null>(null);
  readonly #state: EditorState;
  /** What is being typed for a mention, and the search for that. */
  #typed: TypedMention | null = null;
  #search: MenuSearch | null = null;
  /** The last search for letters of which none was still being composed. */
  #written: MenuSearch | null = null;
  /** The length of the last query that found something. */
  #fitting = 0;
  /** The typed mentions for which Enter was pressed before their search was over. */
  readonly #waiting = new Set<TypedMention>();

  constructor(state: EditorState) {
    this.#state = state;
  }

  /** Returns what ends it. */
  attach(): () => void {
    const stops = [
      this.#state.services.put(inlineActionsMenuKey, this),
      this.#state.selectionNotifier.subscribe(() => this.#follow()),
      this.#composedWord?.subscribe((word) => word ?? this.#judge()),
    ];
    return () => {
      this.close();
      for (const stop of stops) stop?.();
    };
  }

  get #composedWord() {
    return this.#state.services.get(EditorServiceKeys.selectionService)?.composedWord;
  }

  /** Called when the last letter of the sign is about to be typed. */
  open(node: Node, start: number, sign: string): void {
    this.close();
    this.#typed = { node, start, sign, behind: node.delta!.length - start - sign.length + 1 };
    this.#fitting = 0;
  }

  close(): void {
    this.#typed = null;
    this.#search = null;
    this.#written = null;
    if (this.shown.state) this.shown.state = null;
  }

  /** Whether it has taken the key. */
  press(key: string, isShifted: boolean): boolean {
    if (!this.#typed) return false;
    switch (key) {
      case 'ArrowUp':
        return this.#move(-1);
      case 'ArrowDown':
        return this.#move(1);
      case 'Tab':
        return this.#move(isShifted ? -1 : 1);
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
  choose(item: InlineActionsMenuItem): void {
    const typed = this.#typed;
    if ('tile' in item) {
      this.close();
      if (typed) this.#add(typed, lengthOf(typed), item.tile);
      return;
    }
    const { mention } = item;
    if (mention.type === 'date' && mention.reminderOption !== 'none') {
      void services.get(leaveToNotifyKey).ask();
    }
    this.close();
    if (typed) this.#finish(typed, lengthOf(typed), mention);
  }

  /** An undo brings back what was typed for it. What has been typed since stands in the new block. */
  #add({ node, start }: TypedMention, length: number, { add }: BlockTile): void {
    const state = this.#state;
    if (!isInDocument(state, node)) return;
    const caret = caretIn(state);
    const end = caret?.node === node ? Math.max(start + length, caret.offset) : start + length;
    const later = node.delta!.slice(start + length, end);
    state.undoManager.seal();
    const transaction = createTransaction(state);
    transaction.deleteText(node, start, end - start);
    state.apply(transaction);
    add(state);
    const place = later.length > 0 && caretIn(state);
    if (!place) return;
    const typing = createTransaction(state);
    typing.insertTextDelta(place.node, place.offset, later);
    state.apply(typing);
  }

  #move(step: 1 | -1): true {
    this.#search?.move(step);
    this.show();
    return true;
  }

  /**
   * Takes what fits all letters that were typed. The search for these may still be going on: what is typed meanwhile
   * follows the mention, or stands in the new line if there is none.
   */
  #enter(typed: TypedMention): boolean {
    const search = this.#search;
    if (search?.selected) {
      this.choose(search.selected);
      return true;
    }
    const length = lengthOf(typed);
    this.close();
    if (!search || search.isOver) return false;
    this.#waiting.add(typed);
    void search.over.then(() => {
      this.#waiting.delete(typed);
      const { selected } = search;
      if (selected && 'tile' in selected) this.#add(typed, length, selected.tile);
      else this.#finish(typed, length, selected?.mention);
    });
    return true;
  }

  /**
   * Puts the mention in the place of what was typed for it. When nothing fitted, Enter makes a new line behind that as
   * always. A caret that is elsewhere by now stays there.
   */
  #finish({ node, start }: TypedMention, length: number, mention: Mention | undefined): void {
    const state = this.#state;
    const caret = caretIn(state);
    if (!isInDocument(state, node)) return;
    // None of this is typing.
    const next = this.#typed;
    this.#typed = null;
    const end = start + length;
    // An undo brings back what was typed for it.
    state.undoManager.seal();
    state.selection = caretAt(node.path, end);
    if (mention) insertInLine(state, mentionAttributes(mention), length);
    else enterShortcut.handler(state, '\n');
    // All that followed stands here now, perhaps in a line of its own.
    const { path, offset } = state.selection.end;
    const line = state.getNodeAtPath(path)!;
    for (const other of next ? [next, ...this.#waiting] : this.#waiting) {
      if (other.node !== node || other.start < end) continue;
      other.node = line;
      other.start += offset - end;
    }
    if (caret) {
      const isElsewhere = caret.node !== node || caret.offset < start;
      state.selection = isElsewhere
        ? caretAt(caret.node.path, caret.offset)
        : caretAt(path, offset + Math.max(0, caret.offset - end));
    }
    this.#typed = next;
  }

  /** The caret has moved, mostly because something was typed. */
  #follow(): void {
    if (!this.#typed) return;
    const query = queryOf(this.#typed, caretIn(this.#state));
    if (query === undefined) this.close();
    else if (query !== this.#search?.query) this.#searchFor(this.#typed, query);
  }

  #searchFor(typed: TypedMention, query: string): void {
    const { sign } = typed;
    const find = sign === blockSign ? findBlocks : findMentions(this.#state.services.get(documentIdKey));
    const search = new MenuSearch(query, find, isMeantBy(typed), () => {
      // Somebody has typed on, or gone away.
      if (this.#search === search) this.#judge();
    });
    this.#search = search;
  }

  /**
   * Closes the menu when several letters in a row have found nothing. Letters that are still being composed don't
   * count: "biao" is yet to become the word.
   */
  #judge(): void {
    if (!this.#typed || !this.#search) return;
    const { query, groups, isOver } = this.#search;
    if (groups?.length) this.#fitting = query.length;
    if (!this.#composedWord?.state) {
      this.#written = this.#search;
      const most = mostFruitless[this.#typed.sign === blockSign ? 'block' : 'mention'];
      if (isOver && query.length - this.#fitting >= most) {
        this.close();
        return;
      }
    }
    this.show();
  }

  /** Called anew when the text has been scrolled. */
  show(): void {
    if (!this.#typed || !this.#search?.groups) return;
    const { node, start, sign } = this.#typed;
    // Letters that are still being composed mostly find nothing. Until the word is there, the last findings stay.
    const found = this.#search.groups.length > 0 ? this.#search : this.#written;
    const { groups = [], selected } = found ?? this.#search;
    const geometry = this.#state.services.get(EditorServiceKeys.geometry);
    const place = geometry?.caretRect(position(node.path, start));
    if (!geometry || !place) return;
    this.shown.state = { place, direction: geometry.textDirection(node), sign, groups, selected };
  }
}

/**
 * Whether Enter takes an item that no arrow key has chosen: one that the letters clearly name, but not in "2 € /photo",
 * which is a price. In a line of its own any block is taken that fits, and behind "[[" any page.
 */
function isMeantBy(typed: TypedMention): (item: InlineActionsMenuItem) => boolean {
  const text = typed.node.delta?.toPlainText() ?? '';
  const isAlone = lengthOf(typed) === text.length;
  const isRate = typed.sign === blockSign && endsWithQuantity.test(text.slice(0, typed.start));
  return (item) =>
    (item.isNamed && !isRate) || ('tile' in item ? isAlone : typed.sign === '[[' && item.view !== undefined);
}

/** A number, and perhaps its unit. */
const endsWithQuantity = /\p{N}\S*(?:\s+\S+)?\s+$/u;

export const inlineActionsMenuKey = new ServiceKey<InlineActionsMenu>('the menu of mentions');
