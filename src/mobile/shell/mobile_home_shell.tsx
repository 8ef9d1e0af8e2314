/*
 * Draws the frame around the tabs: a panel with the pages of the selected tab, and a bar below it
 * that reports a choice through `select`. The selection is not kept here. It comes in as
 * `selected`, and the panel's label, the drawings and the focus order follow from it. The pages
 * stand inside `SignedIn` and wait for it, while the bar stands outside and is there from the
 * start.
 */
import type { KeyboardEvent } from 'react';
import { useStore } from '~/base/react.ts';
import { isReversed } from '~/ui_kit/elements/is_reversed.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { type IconName, SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import type { PagePath } from '~/ui_kit/stack/address.ts';
import type { TabShell } from '~/ui_kit/stack/route_table.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { hasUnread } from './has_unread.ts';
import css from './home_shell.module.css';
import { SignedIn } from './signed_in.tsx';

interface Tab {
  readonly path: PagePath;
  readonly name: 'tabs.home' | 'tabs.favorites' | 'tabs.notifications';
  readonly icon: IconName;
  readonly selectedIcon: IconName;
  /** Marks that are chosen keep their own colour, the others take the accent's. */
  readonly selectedColor: string;
  /** By default that of the mark itself. */
  readonly selectedOutline?: string;
}

const tabs: readonly Tab[] = [
  {
    path: '/home',
    name: 'tabs.home',
    icon: '32x/m_home_unselected',
    selectedIcon: '32x/m_home_selected',
    selectedColor: 'var(--accent-icon)',
  },
  {
    path: '/favorite',
    name: 'tabs.favorites',
    icon: '32x/m_favorite_unselected',
    selectedIcon: '32x/m_favorite_selected',
    selectedColor: 'var(--star)',
    selectedOutline: 'var(--star-line)',
  },
  {
    path: '/notifications',
    name: 'tabs.notifications',
    icon: '32x/m_notification_unselected',
    selectedIcon: '32x/m_notification_selected',
    selectedColor: 'var(--accent-icon)',
  },
];

/** The first pages of the tabs, in their order. */
export const tabPaths = tabs.map(({ path }) => path);

/** What a person sees after signing in: the selected tab, and the bar that changes it. */
export const MobileHomeShell = ({ selected, select, pages }: TabShell) => (
  <main className={css.shell}>
    <div className={css.pages} role="tabpanel" id="home-tab" aria-label={t(nameOf(selected))}>
      <SignedIn>{pages}</SignedIn>
    </div>
    <MobileBottomNavigation selected={selected} select={select} />
  </main>
);

/**
 * Holds only for a path from `tabs`; with any other path `find` gives undefined and reading the
 * name throws.
 */
const nameOf = (path: string) => tabs.find((tab) => tab.path === path)!.name;

function MobileBottomNavigation({ selected, select }: Omit<TabShell, 'pages'>) {
  const isUnread = useStore(hasUnread);
  // Arrow keys change the selection and take the focus along, going round at the ends. On the
  // first of three tabs ArrowLeft gives (0 - 1 + 3) % 3 = 2, the last one. Without the added
  // length the remainder would be -1, which is no index.
  const walk = (event: KeyboardEvent) => {
    const by = { ArrowRight: 1, ArrowLeft: -1 }[event.key];
    // Keys that aren't in the small table give undefined and are left alone.
    if (!by) return;
    const now = tabs.findIndex(({ path }) => path === selected);
    // When `isReversed()` holds, the step changes its sign, so ArrowRight goes to the tab before
    // in the order of `tabs`.
    const next = tabs[(now + (isReversed() ? -by : by) + tabs.length) % tabs.length]!;
    select(next.path);
    // Selecting doesn't move the focus, so it is moved by hand. The button is there already,
    // because the bar draws every tab whichever is selected, and a `tabIndex` of -1 still lets a
    // script focus it.
    event.currentTarget.querySelector<HTMLElement>(`[data-path="${next.path}"]`)?.focus();
  };
  return (
    <div className={css.bar} role="tablist" onKeyDown={walk}>
      {tabs.map(({ path, name, icon, selectedIcon, selectedColor, selectedOutline }) => {
        // Only the selected tab can be reached with the Tab key; the others are reached from it
        // with the arrows.
        const isSelected = path === selected;
        // Selecting the tab doesn't take the mark away; it goes when `hasUnread` turns false.
        const isMarked = isUnread && path === '/notifications';
        return (
          <TapArea
            key={path}
            className={css.tab}
            role="tab"
            aria-selected={isSelected}
            aria-controls="home-tab"
            tabIndex={isSelected ? 0 : -1}
            data-path={path}
            label={t(name)}
            aria-description={isMarked ? t('notificationHub.actions.showUnreads') : undefined}
            onTap={() => select(path)}
          >
            <SvgIcon
              icon={isSelected ? selectedIcon : icon}
              size={24}
              color={isSelected ? selectedColor : undefined}
              style={isSelected ? { stroke: selectedOutline } : undefined}
            />
            {isMarked && <span className={css.mark} />}
          </TapArea>
        );
      })}
    </div>
  );
}
