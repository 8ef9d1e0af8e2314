/*
 * Draws the two tabs and reports which one is wanted by tap or arrow key. The selection belongs to
 * the parent, so nothing here changes until `selected` comes back with a new value.
 */
import type { KeyboardEvent } from 'react';
import { isBrowsersKey } from '~/platform/is_browsers_key.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './notifications.module.css';

/**
 * The order here is the order on screen, and the type below follows from it.
 */
const tabs = ['inbox', 'upcoming'] as const;
export type NotificationTab = (typeof tabs)[number];

/**
 * These two ids tie each tab to its panel: the tab names the panel in `aria-controls`, and the
 * panel names the tab in `aria-labelledby`.
 */
export const tabId = (tab: NotificationTab) => `notifications-tab-${tab}`;
export const panelId = (tab: NotificationTab) => `notifications-${tab}`;

interface NotificationTabBarProps {
  selected: NotificationTab;
  onSelected: (tab: NotificationTab) => void;
}

export function NotificationTabBar({ selected, onSelected }: NotificationTabBarProps) {
  const walk = (event: KeyboardEvent) => {
    const isStep = event.key === 'ArrowLeft' || event.key === 'ArrowRight';
    // Other keys, and those that `isBrowsersKey` claims, pass through untouched.
    if (!isStep || isBrowsersKey(event)) return;
    // Of two tabs, the other one is the next in both directions.
    const other = tabs.find((tab) => tab !== selected)!;
    // The other tab still has a `tabIndex` of -1 at this point. That takes it out of the Tab
    // order, but a script can focus it.
    document.getElementById(tabId(other))?.focus();
    onSelected(other);
  };
  return (
    <div className={css.tabs} role="tablist" onKeyDown={walk}>
      {tabs.map((tab) => {
        const isSelected = tab === selected;
        return (
          <TapArea
            key={tab}
            id={tabId(tab)}
            className={css.tab}
            role="tab"
            aria-selected={isSelected}
            aria-controls={panelId(tab)}
            tabIndex={isSelected ? 0 : -1}
            onTap={() => onSelected(tab)}
          >
            <StyledText
              fontSize={15}
              fontWeight={500}
              color={isSelected ? 'var(--text-strong)' : 'var(--text-2)'}
            >
              {t(`notificationHub.tabs.${tab}`)}
            </StyledText>
          </TapArea>
        );
      })}
    </div>
  );
}
