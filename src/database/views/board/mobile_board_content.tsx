import { useCallback, useEffectEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useStore } from '~/base/react.ts';
import type { Moved } from '~/ui_kit/drag/hand.ts';
import { ReorderArea } from '~/ui_kit/drag/reorder_area.tsx';
import { ReorderList } from '~/ui_kit/drag/reorder_list.tsx';
import { isReversed } from '~/ui_kit/elements/is_reversed.ts';
import { useSwipesAside } from '~/ui_kit/stack/use_swipes_aside.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { isVisible } from '../../core/fields/field_info.ts';
import css from './board.module.css';
import { type BoardColumn, boardColumns } from './board_columns.ts';
import { MobileBoardColumn } from './mobile_board_column.tsx';
import { MobileBoardNewGroup } from './mobile_board_new_group.tsx';
import { MobileHiddenGroupsSection } from './mobile_hidden_groups_section.tsx';

const idOf = ({ group }: BoardColumn) => group.groupId;
const nameOf = ({ name }: BoardColumn) => name;

/** What stays free before the column at which a board rests. */
const margin = 20;

interface MobileBoardContentProps {
  readonly database: DatabaseController;
  readonly isEmbedded?: boolean;
}

/** A board: its columns side by side, before them those that are hidden, and behind them the place for a new one. */
export function MobileBoardContent({ database, isEmbedded = false }: MobileBoardContentProps) {
  const groups = useStore(database, (state) => state.groups);
  const rows = useStore(database, (state) => state.rows);
  const fields = useStore(database, (state) => state.fields);
  const layoutSetting = useStore(database, (state) => state.layoutSetting);
  const { shown, hidden } = useMemo(
    () => boardColumns({ groups, rows, fields, layoutSetting }),
    [groups, rows, fields, layoutSetting],
  );
  const groupingField = fields.find(({ field }) => field.id === groups[0]?.fieldId);
  const onCards = useMemo(
    () => fields.filter((info) => isVisible(info) && info !== groupingField),
    [fields, groupingField],
  );
  const takesGroups = [FieldType.SingleSelect, FieldType.MultiSelect].some(
    (type) => type === groupingField?.field.fieldType,
  );

  /** How far each column is scrolled: one that has been out of sight is as it was. */
  const [scrolled] = useState(() => new Map<string, number>());
  const drawColumn = useCallback(
    (column: BoardColumn) => (
      <MobileBoardColumn
        database={database}
        column={column}
        groupingField={groupingField}
        fields={onCards}
        scrolled={scrolled}
      />
    ),
    [database, groupingField, onCards, scrolled],
  );

  const move = ({ kind, id, from, to, insteadOf }: Moved) => {
    // Groups are put in order on the board and among the hidden ones.
    if (kind !== 'card') void database.moveGroup(id, insteadOf!);
    else {
      const groups = { fromGroupId: from.list, toGroupId: to.list };
      void database.moveCard({ rowId: id, ...groups, toRowId: insteadOf });
    }
  };

  const board = useRef<HTMLDivElement>(null);
  const firstWithCards = Math.max(
    0,
    shown.findIndex(({ rows }) => rows.length > 0),
  );
  const openAtFirstCards = useEffectEvent(() => {
    if (firstWithCards > 0) showColumn(board.current!, firstWithCards);
  });
  useLayoutEffect(() => openAtFirstCards(), []);
  /** The name of a group that was just made, until the core has reported the group. */
  const [newName, setNewName] = useState<string>();
  const newPlace = shown.findIndex(({ name }) => name === newName);
  useLayoutEffect(() => {
    if (newPlace < 0) return;
    showColumn(board.current!, newPlace);
    setNewName(undefined);
  }, [newPlace]);
  useSwipesAside();

  return (
    <div ref={board} data-below-bar="" className={css.board}>
      <ReorderArea onMoved={move}>
        {hidden.length > 0 && (
          <MobileHiddenGroupsSection database={database} hidden={hidden} setting={layoutSetting?.board} />
        )}
        <div className={css.edges}>
          {shown.map((group, place) => (
            <i key={idOf(group)} style={{ '--place': place } as object} />
          ))}
        </div>
        <ReorderList
          kind="column"
          listId="columns"
          direction="horizontal"
          items={shown}
          idOf={idOf}
          nameOf={nameOf}
          mouseHold={`.${css.header}`}
          // In a text the board is as high as its highest column, wherever it is scrolled to.
          drawsAll={isEmbedded}
          className={css.columns}
          itemClassName={css.columnPlace}
        >
          {drawColumn}
        </ReorderList>
      </ReorderArea>
      {takesGroups && <MobileBoardNewGroup viewId={database.viewId} onAdded={setNewName} />}
    </div>
  );
}

/** Scrolls so that a column stands at the board's start, as far as there is something behind it. */
function showColumn(board: HTMLElement, place: number): void {
  const columns = board.querySelector(`.${css.columns}`)!;
  const { width } = columns.querySelector(':scope > li')!.getBoundingClientRect();
  const [start, edges] = [columns.getBoundingClientRect(), board.getBoundingClientRect()];
  const before = isReversed() ? edges.right - start.right : start.left - edges.left;
  // Scrolls the board alone. `scrollIntoView` would also scroll the text that the board may stand in.
  board.scrollBy({ left: (before + place * width - margin) * (isReversed() ? -1 : 1) });
}
