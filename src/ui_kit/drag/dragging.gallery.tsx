/*
 * Shows a `ReorderList` of four names that can really be put in another order. The order is kept
 * as state: the list reports two indices, `moveTo` makes the new order from them, and that is
 * drawn.
 */
import { useState } from 'react';
import { moveTo } from '~/base/move_to.ts';
import { Sample } from '../gallery/sample.tsx';
import { SvgIcon } from '../icons/svg_icon.tsx';
import { NuvexOptionTile } from '../option_tile/nuvex_option_tile.tsx';
import { ReorderList } from './reorder_list.tsx';

/**
 * Each name is also its id, so no two may be alike.
 */
const itself = (name: string) => name;
const draw = (name: string) => (
  <NuvexOptionTile.Text
    title={name}
    showTopBorder={false}
    leading={<SvgIcon icon="16x/drag_element" size={18} />}
  />
);

export default function Dragging() {
  const [names, setNames] = useState(['Task', 'Area', 'Due', 'Done']);
  return (
    <Sample name="ReorderList: press long, drag with the mouse, or use the space bar and the arrow keys">
      <ReorderList
        items={names}
        idOf={itself}
        nameOf={itself}
        onMoved={(from, to) => setNames(moveTo(names, from, to))}
        style={{ flex: 1 }}
      >
        {draw}
      </ReorderList>
    </Sample>
  );
}
