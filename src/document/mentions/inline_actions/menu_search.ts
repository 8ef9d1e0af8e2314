import { equals } from '~/base/equals.ts';
import { logError } from '~/bridge/log.ts';
import type { InlineActionsMenuItem, InlineActionsResult } from './inline_actions.ts';

/** Tells, once or several times, what fits the letters behind a sign. */
export type Finder = (
  query: string,
  found: (groups: readonly InlineActionsResult[]) => void,
) => Promise<void>;

/** Looks for what fits the letters behind a sign, and knows which of it is chosen. */
export class MenuSearch {
  readonly query: string;
  /** Undefined until something can be shown. */
  groups: readonly InlineActionsResult[] | undefined;
  /** Undefined while nothing fits, and where a key has to choose something first. */
  selected: InlineActionsMenuItem | undefined;
  /** Whether nothing more will be found. */
  isOver = false;
  readonly over: Promise<void>;
  readonly #isMeant: (item: InlineActionsMenuItem) => boolean;
  /** Steps that keys have made through a list that isn't there yet. */
  #ahead = 0;

  /**
   * The first item that `isMeant` is chosen without a key. `onFound` is called when something can be shown, and once
   * more when the search is over.
   */
  constructor(
    query: string,
    find: Finder,
    isMeant: (item: InlineActionsMenuItem) => boolean,
    onFound: () => void,
  ) {
    this.query = query;
    this.#isMeant = isMeant;
    this.over = this.#search(find, onFound);
  }

  move(step: 1 | -1): void {
    if (this.selected) {
      this.selected = this.#items[this.#items.indexOf(this.selected) + step] ?? this.selected;
    } else {
      this.#ahead += step;
      this.#choose();
    }
  }

  get #items(): readonly InlineActionsMenuItem[] {
    return itemsOf(this.groups ?? []);
  }

  async #search(find: Finder, onFound: () => void): Promise<void> {
    await find(this.query, (groups) => {
      this.groups = groups;
      // What joins the list later takes nobody's choice away.
      this.selected = this.#items.find((item) => equals(item, this.selected));
      if (!this.selected) this.#choose();
      onFound();
    }).catch(logError);
    this.isOver = true;
    onFound();
  }

  #choose(): void {
    const items = this.#items;
    const meant = items.findIndex(this.#isMeant);
    if (meant < 0 && this.#ahead === 0) return;
    this.selected = items[Math.max(0, Math.min(meant + this.#ahead, items.length - 1))];
  }
}

export const itemsOf = (groups: readonly InlineActionsResult[]): readonly InlineActionsMenuItem[] =>
  groups.flatMap(({ results }) => results);
