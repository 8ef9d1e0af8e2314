import { services } from '~/base/services.ts';
import { keyValueStorageKey } from '~/platform/key_value_storage.ts';

/** Which pages and sections of the page tree stand open, by page id or section name, where somebody has changed it. */
export type ExpandedState = Readonly<Record<string, unknown>>;

const key = 'expandedViews';

export const readExpandedState = async (): Promise<ExpandedState> =>
  parse(await services.get(keyValueStorageKey).get(key));

/** Pages are folded until somebody opens them. */
export const isViewExpanded = (state: ExpandedState, viewId: string): boolean => state[viewId] === true;

/** Sections are open until somebody folds them. */
export const isSectionExpanded = (state: ExpandedState, section: string): boolean => state[section] !== false;

export async function setExpanded(viewIdOrSection: string, isExpanded: boolean): Promise<void> {
  await services
    .get(keyValueStorageKey)
    .update(key, (text) => JSON.stringify({ ...parse(text), [viewIdOrSection]: isExpanded }));
}

/** A text that can't be read counts as none: the tree then only looks as it did on the first day. */
function parse(text: string | undefined): ExpandedState {
  try {
    const state: unknown = JSON.parse(text ?? '{}');
    return typeof state === 'object' && state !== null && !Array.isArray(state)
      ? (state as ExpandedState)
      : {};
  } catch {
    return {};
  }
}
