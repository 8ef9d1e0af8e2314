import { equals } from '~/base/equals.ts';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { readAllViews } from '~/workspace/views/use_all_views.ts';
import { findInlineActions, type InlineActionsMenuItem, type InlineActionsResult } from './inline_actions.ts';

/** Looks for what fits the letters behind a mention's sign, and knows which of it is chosen. */
export class MentionSearch {
  readonly query: string;
  /** Undefined until something can be shown. */
  groups: readonly InlineActionsResult[] | undefined;
  /** Undefined while nothing fits. */
  selected: InlineActionsMenuItem | undefined;
  /** Whether nothing more will be found. */
  isOver = false;
  readonly over: Promise<void>;
  /** Steps that keys have made through a list that isn't there yet. */
  #ahead = 0;

  /** `onFound` is called when something can be shown, and once more when the search is over. */
  constructor(query: string, ownId: string | null, onFound: () => void) {
    this.query = query;
    this.over = this.#search(ownId, onFound);
  }

  move(step: 1 | -1): void {
    if (!this.selected) this.#ahead += step;
    else this.selected = this.#items[this.#items.indexOf(this.selected) + step] ?? this.selected;
  }

  get #items(): readonly InlineActionsMenuItem[] {
    return itemsOf(this.groups ?? []);
  }

  /** Pages and the next days are there at once. The core takes longer to read a date in the words. */
  async #search(ownId: string | null, onFound: () => void): Promise<void> {
    const { query } = this;
    const formats = services.get(appearanceSettingsKey).state;
    const views = (await readAllViews()).filter(({ id }) => id !== ownId);
    const search = { query, views, formats, now: new Date() };
    this.#take(findInlineActions(search));
    onFound();
    const named = query ? await send('QueryDate', { query }) : undefined;
    if (named?.kind === 'success') {
      this.#take(findInlineActions({ ...search, namedDate: new Date(named.value.date) }));
    }
    this.isOver = true;
    onFound();
  }

  #take(groups: readonly InlineActionsResult[]): void {
    this.groups = groups;
    const items = this.#items;
    // A date that joins the list takes nobody's choice away.
    this.selected =
      items.find((item) => equals(item, this.selected)) ??
      items[Math.max(0, Math.min(this.#ahead, items.length - 1))];
  }
}

export const itemsOf = (groups: readonly InlineActionsResult[]): readonly InlineActionsMenuItem[] =>
  groups.flatMap(({ results }) => results);
