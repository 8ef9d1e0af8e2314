import type { Active, Announcements } from '@dnd-kit/core';
import { t } from '../translations/index.ts';
import { type Hand, type ItemData, isSame } from './hand.ts';
import type { Place } from './reorder_move.ts';

/** Tells a screen reader what is lifted, and each place to which it comes. */
export function announceMove(hand: Hand): Announcements {
  let said: Place | undefined;
  let count = 0;
  const nameOf = (active: Active) => (active.data.current as ItemData).nameOf();
  const isBack = (active: Active) => t('drag.cancelled', { name: nameOf(active) });
  const say = (active: Active, text: 'drag.lifted' | 'drag.moved' | 'drag.dropped') => {
    const { move } = hand;
    // A lifted item lies over its own place first, which is no news.
    if (!move || (text === 'drag.moved' && move.to === said)) return undefined;
    // Once it is put down, its list may have it already.
    if (text !== 'drag.dropped') {
      const { length } = hand.lineOf(move, move.to.list)?.ids ?? [];
      count = length + (move.from.list === move.to.list ? 0 : 1);
    }
    const before = text === 'drag.dropped' ? move.from : (said ?? move.from);
    const target = move.to.list !== before.list && hand.lineOf(move, move.to.list)?.name;
    said = move.to;
    const told = t(text, { name: nameOf(active), place: move.to.index + 1, count });
    return target ? `${t('drag.inside', { target })} ${told}` : told;
  };
  return {
    onDragStart: ({ active }) => {
      said = undefined;
      return say(active, 'drag.lifted');
    },
    onDragMove: ({ active }) => say(active, 'drag.moved'),
    onDragOver: () => undefined,
    onDragEnd: ({ active }) =>
      hand.move && isSame(hand.move.from, hand.move.to) ? isBack(active) : say(active, 'drag.dropped'),
    onDragCancel: ({ active }) => isBack(active),
  };
}
