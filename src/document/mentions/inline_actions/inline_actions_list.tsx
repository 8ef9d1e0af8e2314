/*
 * Shows what an InlineActionsMenu publishes in its `shown` store, and hands the keys, taps and
 * scrolls of the window back to it. The outer component owns the menu and listens for keys as long
 * as it is mounted. The inner one exists while `shown` is not null, so its listeners for taps and
 * scrolling come and go with the open list. Which item is selected is kept in the menu: every move
 * or choice goes there first and returns as a new `shown` to draw.
 */
import { useEffect, useId, useLayoutEffect, useRef, useState } from 'react';
import { useStore } from '~/base/react.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { TextDirection } from '~/editor/services/blocks/text_direction.ts';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { placesOfNamesakes } from '~/workspace/views/places_of_namesakes.ts';
import { nameColor, ViewIcon } from '~/workspace/views/view_icon.tsx';
import type { InlineActionsMenuItem } from './inline_actions.ts';
import css from './inline_actions_list.module.css';
import { blockSign, InlineActionsMenu, type ShownMenu } from './inline_actions_menu.ts';
import { itemsOf } from './menu_search.ts';

/** Draws the menu of mentions beside the sign that has opened it. */
export function InlineActionsList({ state }: { state: EditorState }) {
  // Made once for each mount. A different `state` given later would not reach this menu, so
  // another editor needs a new mount.
  const [menu] = useState(() => new InlineActionsMenu(state));
  useEffect(() => menu.attach(), [menu]);
  // Keys come here before the text has them.
  useEffect(() => {
    const pressed = (event: KeyboardEvent) => {
      // Shift is not tested here because `press` needs it: Shift+Tab goes up, Tab down.
      const isPlain = !belongsToWord(event) && !event.ctrlKey && !event.metaKey && !event.altKey;
      // `press` answers false when nothing is being typed for a mention or the key is of no use to
      // the list. The event then goes on to the text untouched.
      if (!isPlain || !menu.press(event.key, event.shiftKey)) return;
      event.preventDefault();
      event.stopPropagation();
    };
    window.addEventListener('keydown', pressed, { capture: true });
    return () => window.removeEventListener('keydown', pressed, { capture: true });
  }, [menu]);
  const shown = useStore(menu.shown);
  return shown && <OpenList menu={menu} shown={shown} />;
}

interface OpenListProps {
  readonly menu: InlineActionsMenu;
  readonly shown: ShownMenu;
}

function OpenList({ menu, shown }: OpenListProps) {
  const { groups, selected, place, direction, sign } = shown;
  // The position in this flat list, counted across groups, gives each option its key and its id.
  // `aria-activedescendant` relies on the same count.
  const items = itemsOf(groups);
  const places = placesOfNamesakes(items.flatMap((item) => viewOf(item) ?? []));
  const list = useRef<HTMLDivElement>(null);
  const id = useId();

  useEffect(() => {
    // A tap inside must not close the menu here, or the option would be gone before its click
    // could choose it.
    const tapped = ({ target }: PointerEvent) => !list.current!.contains(target as Element) && menu.close();
    window.addEventListener('pointerdown', tapped, { capture: true });
    return () => window.removeEventListener('pointerdown', tapped, { capture: true });
  }, [menu]);

  // Without dependencies this runs after every render, as new findings change the height. A layout
  // effect does it before the browser paints, so the list is not seen in its former place.
  useLayoutEffect(() => placeBeside(list.current!, place, direction));
  useEffect(() => {
    // Scroll events don't bubble, so capture is needed to hear those of inner elements. The list's
    // own scrolling is left out, since it doesn't move the caret; any other makes `show` measure
    // the place anew.
    const scrolled = ({ target }: Event) => target !== list.current && menu.show();
    window.addEventListener('scroll', scrolled, { capture: true, passive: true });
    return () => window.removeEventListener('scroll', scrolled, { capture: true });
  }, [menu]);

  // The focus stays in the text, so that a screen reader is told there what is chosen.
  const selectedId = selected && `${id}${items.indexOf(selected)}`;
  // `field` is remembered so that the cleanup takes the attribute from the element that got it,
  // even if the focus has moved since.
  useEffect(() => {
    const field = document.activeElement;
    if (selectedId) field?.setAttribute('aria-activedescendant', selectedId);
    document.getElementById(selectedId ?? '')?.scrollIntoView({ block: 'nearest' });
    return () => field?.removeAttribute('aria-activedescendant');
  }, [selectedId]);

  return (
    <div
      ref={list}
      data-surface
      className={css.list}
      role="listbox"
      aria-label={t(sign === blockSign ? 'button.add' : 'document.mention.menu')}
      tabIndex={0}
      data-text-tools
    >
      {groups.map(({ title, results }) => (
        // biome-ignore lint/a11y/useSemanticElements: a list has no fieldsets
        <div key={title} role="group" aria-label={title} className={css.group}>
          <StyledText fontSize={12} lineHeight={20} fontWeight={500} color="var(--text-2)" aria-hidden>
            {title}
          </StyledText>
          {results.map((item) => (
            // biome-ignore lint/a11y/useFocusableInteractive: the focus stays in the text
            // biome-ignore lint/a11y/useKeyWithClickEvents: the menu takes the keys
            <div
              key={items.indexOf(item)}
              id={`${id}${items.indexOf(item)}`}
              className={css.item}
              role="option"
              aria-selected={item === selected}
              onClick={() => menu.choose(item)}
            >
              <ItemIcon item={item} />
              <ItemName item={item} place={places.get(viewOf(item)?.id ?? '')} />
            </div>
          ))}
        </div>
      ))}
      {groups.length === 0 && (
        // biome-ignore lint/a11y/useFocusableInteractive: the focus stays in the text
        <div role="option" aria-selected={false} aria-disabled className={css.nothing}>
          <StyledText color="var(--text-2)">{t('inlineActions.noResults')}</StyledText>
        </div>
      )}
    </div>
  );
}

/**
 * Undefined for a block, which has a tile instead, and for a mention that is no page, such as a
 * date.
 */
const viewOf = (item: InlineActionsMenuItem) => ('view' in item ? item.view : undefined);

function ItemName({ item, place }: { item: InlineActionsMenuItem; place: string | undefined }) {
  const view = viewOf(item);
  return (
    <span className={css.name}>
      <StyledText overflow="ellipsis" color={view ? nameColor(view) : 'var(--text-strong)'}>
        {item.label}
      </StyledText>
      {place && (
        <StyledText fontSize={12} maxLines={2} color="var(--text-2)">
          {place}
        </StyledText>
      )}
    </span>
  );
}

function ItemIcon({ item }: { item: InlineActionsMenuItem }) {
  if ('tile' in item) {
    const { icon, backgroundColor } = item.tile;
    return (
      <span className={css.tile} style={{ backgroundColor }}>
        <SvgIcon icon={icon} size={16} />
      </span>
    );
  }
  const { view, mention } = item;
  // The same day can stand in the list twice under one label, as a date and as a reminder. The
  // icon tells them apart.
  const reminds = mention.type === 'date' && mention.reminderOption !== 'none';
  return (
    <span className={css.icon}>
      {view ? (
        <ViewIcon view={view} size={14} layoutIconSize={16} />
      ) : (
        <SvgIcon icon={reminds ? '16x/clock_alarm' : '16x/date'} color="var(--icon-2)" />
      )}
    </span>
  );
}

const fromCaret = 10;
const fromEdge = 8;
/** Half of a row more than fits: others follow. */
const highest = 311;

/**
 * Below the caret, or above it where there is more room. In a low window it is as high as that: the line stays in sight.
 * It begins where the words do.
 */
function placeBeside(list: HTMLElement, caret: DOMRect, direction: TextDirection): void {
  // `scrollHeight` counts the whole content even while the `maxBlockSize` of an earlier run cuts
  // the list short, so the list can grow again.
  const { offsetWidth: width, scrollHeight, style } = list;
  const wanted = Math.min(scrollHeight, highest);
  const below = caret.bottom + fromCaret;
  const roomBelow = window.innerHeight - fromEdge - below;
  const roomAbove = caret.top - fromCaret - fromEdge;
  // In a window 800 high with the caret from 700 to 720, a list that wants 311 has 62 below and
  // 682 above. It goes above, with its top at 700 - 10 - 311 = 379.
  const isBelow = wanted <= roomBelow || roomBelow >= roomAbove;
  const height = Math.min(wanted, isBelow ? roomBelow : roomAbove);
  style.maxBlockSize = `${height}px`;
  const top = isBelow ? below : caret.top - fromCaret - height;
  const start = direction === 'rtl' ? caret.right - width : caret.left;
  // The right edge of the window is respected first and the left edge last, so a list too wide for
  // the window keeps its left side in sight.
  const left = Math.min(start, window.innerWidth - width - fromEdge);
  style.translate = `${Math.max(fromEdge, left)}px ${Math.max(fromEdge, top)}px`;
}
