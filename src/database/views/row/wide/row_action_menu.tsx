import { type ReactNode, useEffect, useRef } from 'react';
import { stepThrough } from '~/ui_kit/elements/step_through.ts';
import { openPopover } from '~/ui_kit/popover/open_popover.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { MenuRow } from '~/ui_kit/wide/menu_row.tsx';
import type { OfferedActions, RowAction } from '../row_actions.tsx';

/** Offers what can be done to a row beside what was clicked. */
export function openRowActionMenu(place: Element, offered: OfferedActions): Promise<RowAction | undefined> {
  const menu = openPopover({
    target: place,
    offset: { x: 0, y: 4 },
    surface: { minInlineSize: 160, maxInlineSize: 240, maxBlockSize: 600, padding: 6 },
    label: t('titleBar.actions'),
    draw: () => (
      <Actions>
        {offered((action) => void menu.close(action)).map(({ label, ...action }) => (
          <MenuRow key={label} title={label} {...action} />
        ))}
      </Actions>
    ),
  });
  return menu.result as Promise<RowAction | undefined>;
}

const goToNext = stepThrough('button');

/** The arrow keys begin on the first one. */
function Actions({ children }: { children: ReactNode }) {
  const list = useRef<HTMLDivElement>(null);
  useEffect(() => list.current!.querySelector('button')?.focus({ preventScroll: true }), []);
  return (
    <div ref={list} role="toolbar" aria-orientation="vertical" onKeyDown={goToNext}>
      {children}
    </div>
  );
}
