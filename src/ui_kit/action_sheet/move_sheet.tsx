import type { ReactNode } from 'react';
import { mention } from '~/base/short_text.ts';
import { StyledText } from '../elements/styled_text.tsx';
import { openSheet } from '../sheet/open_sheet.tsx';
import { useShownAboveSheet } from '../sheet/show_above_sheet.ts';
import { t } from '../translations/index.ts';
import { ActionList, BottomSheetActionButton } from './action_list.tsx';
import css from './action_sheet.module.css';

/** Something that has its place in an order by hand. */
export interface Movable {
  readonly id: string;
  readonly name: string;
  /** A hook: the ids of all that it stands among, itself included, in the order in which people see them. */
  readonly useOrder: () => readonly string[];
  /** Puts it in the place of another. */
  readonly takePlaceOf: (otherId: string) => void;
  /** Scrolls it into sight, wherever it is by now. Returns a function that scrolls back. */
  readonly show?: () => (() => void) | undefined;
  /** Further places to go to, as `BottomSheetActionButton`s. */
  readonly further?: ReactNode;
}

/**
 * Puts something in order by taps alone, for whoever can't hold and drag. The sheet stays open, as a place is mostly
 * several steps away.
 */
export const openMoveSheet = (movable: Movable): Promise<void> =>
  openSheet(() => <MoveSheet {...movable} />, {
    title: t('button.move'),
    withHeader: true,
    withDragHandle: true,
    withCloseButton: true,
    withDivider: false,
    backgroundColor: 'var(--raised)',
  });

function MoveSheet({ id, name, useOrder, takePlaceOf, show, further }: Movable) {
  const order = useOrder();
  const place = order.indexOf(id);
  useShownAboveSheet(show, `${place} of ${order.length}`);
  const step = (by: 1 | -1) => {
    const other = place < 0 ? undefined : order[place + by];
    return other === undefined ? undefined : () => takePlaceOf(other);
  };
  return (
    <>
      <div role="status" className={css.place}>
        {place >= 0 && (
          <StyledText maxLines={Infinity} color="var(--text-2)">
            {t('drag.moved', { name: mention(name), place: place + 1, count: order.length })}
          </StyledText>
        )}
      </div>
      <ActionList>
        <BottomSheetActionButton icon="16x/arrow_up" label={t('drag.earlier')} onTap={step(-1)} />
        <BottomSheetActionButton icon="16x/arrow_down" label={t('drag.later')} onTap={step(1)} />
        {further}
      </ActionList>
    </>
  );
}
