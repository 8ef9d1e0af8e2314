/*
 * Draws the toolbar's buttons in a scrolling row and moves that row to the buttons that suit the
 * selection. Each button reads its pressed and enabled state from the editor through
 * useEditorFact, and a tap goes first to the service, for menus, and then to the item's own
 * action. The scrolling works beside React: an effect listens to the selection and to input in the
 * whole document, and its timer decides when the row may move.
 */
import { useEffect, useRef } from 'react';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { isCollapsed } from '~/editor/core/selection.ts';
import { isApple } from '~/platform/is_apple.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import css from './mobile_toolbar.module.css';
import type { MobileToolbarItem } from './mobile_toolbar_item.ts';
import type { MobileToolbarService } from './mobile_toolbar_service.ts';
import { toolbarItems } from './toolbar_items.ts';
import { useEditorFact } from './use_editor_fact.ts';

interface ToolbarItemListProps {
  state: EditorState;
  service: MobileToolbarService;
  openItem: MobileToolbarItem | null;
}

/** The buttons in a row that scrolls. */
export function ToolbarItemList({ state, service, openItem }: ToolbarItemListProps) {
  const list = useRef<HTMLDivElement>(null);
  // The effect hands back the function that ends the listening, so React calls it on unmounting
  // and before starting anew for another state.
  useEffect(() => showUsefulItems(state, list.current!), [state]);
  return (
    <div ref={list} className={css.list}>
      {toolbarItems.map((item) => (
        <ItemButton key={item.icon} state={state} item={item} service={service} isOpen={item === openItem} />
      ))}
    </div>
  );
}

interface ItemButtonProps {
  state: EditorState;
  item: MobileToolbarItem;
  service: MobileToolbarService;
  isOpen: boolean;
}

function ItemButton({ state, item, service, isOpen }: ItemButtonProps) {
  const { icon, iconSize = 20, label, letter, menu, onTap, isSelected, isEnabled } = item;
  const isOn = useEditorFact(state, (now) => isSelected?.(now) ?? false);
  const isPossible = useEditorFact(state, (now) => isEnabled?.(now) ?? true);
  // An item with a menu opens or closes it; any other item closes the menu that is open. This
  // comes before the item's action, so a sheet or command starts with the menu already dealt with.
  const tap = () => {
    if (menu) service.toggleMenu(item);
    else service.closeItemMenu();
    onTap?.(state);
  };
  // For items without isSelected or a menu, the two aria values are undefined and React leaves the
  // attributes out. With false they would be announced as toggles that are off.
  return (
    <TapArea
      className={css.item}
      label={label()}
      aria-keyshortcuts={letter && `${isApple() ? 'Meta' : 'Control'}+${letter}`}
      onTap={tap}
      disabled={!isPossible}
      aria-pressed={isSelected && isOn}
      aria-expanded={menu && isOpen}
    >
      <SvgIcon icon={icon} size={iconSize} />
    </TapArea>
  );
}

const waitBeforeScrolling = 250;

/**
 * Scrolls to the useful buttons: the first ones for a caret, the last ones for a range. After a touch the toolbar
 * doesn't scroll, since another tap may follow, until somebody goes on in the text. Returns what ends it.
 */
function showUsefulItems(state: EditorState, list: HTMLElement): () => void {
  // The marked element around the row, if there is one, so that presses elsewhere in it also count
  // as using the toolbar.
  const toolbar = list.closest('[data-text-tools]') ?? list;
  let shownFor: 'caret' | 'range' | undefined;
  let isInUse = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const scroll = () => {
    if (!state.selection) return;
    const now = isCollapsed(state.selection) ? 'caret' : 'range';
    // Scrolls only when the kind changes. Extending a range from two letters to three leaves the
    // row where somebody may have pushed it by hand.
    if (now === shownFor) return;
    shownFor = now;
    // In right-to-left rows the scroll position runs from 0 into negative numbers. The full
    // scrollWidth is more than can be scrolled, and the browser stops at the end.
    const towardsEnd = list.matches(':dir(rtl)') ? -1 : 1;
    list.scrollTo({ left: now === 'range' ? towardsEnd * list.scrollWidth : 0 });
  };
  // Each change of the selection starts the wait afresh, so dragging out a range scrolls once, 250
  // ms after the last change.
  const scrollLater = () => {
    clearTimeout(timer);
    if (!isInUse) timer = setTimeout(scroll, waitBeforeScrolling);
  };
  const used = new AbortController();
  for (const event of ['pointerdown', 'keydown', 'beforeinput']) {
    const notice = ({ target }: Event) => {
      // The latest press or key decides: inside the toolbar holds the row still, anywhere else
      // frees it. Freeing alone doesn't scroll; that waits for the next change of the selection.
      isInUse = toolbar.contains(target as Node);
      if (isInUse) clearTimeout(timer);
    };
    // Capturing on the document lets this run before handlers on the pressed button, so the flag
    // is set by the time a tap changes the selection.
    document.addEventListener(event, notice, { capture: true, signal: used.signal });
  }
  // Once at the start, for a selection that was there before the subscription.
  scrollLater();
  const stop = state.selectionNotifier.subscribe(scrollLater);
  return () => {
    clearTimeout(timer);
    used.abort();
    stop();
  };
}
