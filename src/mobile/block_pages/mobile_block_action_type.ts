/*
 * Holds label and icon for the actions of a block and reads a comma-separated list of their names.
 * The keys of `blockActionRows` give both the type and the names that are accepted, so a new row
 * can be listed at once, but is among the usual ones only if it is added there too.
 */
import type { IconName } from '~/ui_kit/icons/svg_icon.tsx';
import type { TextKey } from '~/ui_kit/translations/index.ts';

/** What the page can list. */
export const blockActionRows = {
  delete: { label: 'button.delete', icon: '24x/m_delete' },
  duplicate: { label: 'button.duplicate', icon: '24x/m_duplicate' },
  insertAbove: { label: 'button.insertAbove', icon: '16x/arrow_up' },
  insertBelow: { label: 'button.insertBelow', icon: '16x/arrow_down' },
  color: { label: 'document.plugins.optionAction.color', icon: '24x/m_color' },
} as const satisfies Record<string, { label: TextKey; icon: IconName }>;

export type MobileBlockActionType = keyof typeof blockActionRows;

const usual: readonly MobileBlockActionType[] = ['delete', 'duplicate', 'insertAbove', 'insertBelow'];

/** Reads "MobileBlockActionType.delete,MobileBlockActionType.color"; without a list it is the usual four. */
export function readBlockActions(names: string | null): readonly MobileBlockActionType[] {
  if (names === null) return usual;
  // One unknown name refuses the whole list. An empty string is not null: it splits into one empty
  // name and throws.
  return names.split(',').map((name) => {
    // The pattern has to fit the whole name, so a space after a comma is refused as well.
    const action = /^MobileBlockActionType\.(\w+)$/.exec(name)?.[1];
    if (!action || !Object.hasOwn(blockActionRows, action)) throw new Error(`Unknown action string: ${name}`);
    return action as MobileBlockActionType;
  });
}
