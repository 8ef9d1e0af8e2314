import { memo, useCallback, useLayoutEffect, useRef } from 'react';
import { ReorderList } from '~/ui_kit/drag/reorder_list.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { OrderObjectPositionTypePB } from '~proto/field_pb.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import type { FieldInfo } from '../../core/fields/field_info.ts';
import type { RowInfo } from '../../core/rows/row_info.ts';
import { RowCard } from '../card/row_card.tsx';
import { openNewRow } from '../row/open_row.ts';
import { rowName } from '../row/row_name.ts';
import css from './board.module.css';
import type { BoardColumn } from './board_columns.ts';
import { MobileBoardGroupHeader } from './mobile_board_group_header.tsx';

interface MobileBoardColumnProps {
  readonly database: DatabaseController;
  readonly column: BoardColumn;
  readonly groupingField: FieldInfo | undefined;
  /** What the cards show. */
  readonly fields: readonly FieldInfo[];
  /** How far each column is scrolled. */
  readonly scrolled: Map<string, number>;
}

const idOf = ({ rowId }: RowInfo) => rowId;

/** A group's name, its cards, and the button that adds one below them. */
export const MobileBoardColumn = memo(function MobileBoardColumn({
  database,
  column,
  groupingField,
  fields,
  scrolled,
}: MobileBoardColumnProps) {
  const { group, rows } = column;
  const { groupId } = group;
  const drawCard = useCallback(
    (row: RowInfo) => <RowCard database={database} row={row} fields={fields} className={css.card} />,
    [database, fields],
  );
  const nameOf = (row: RowInfo) => rowName(database, row);
  const scroller = useRef<HTMLDivElement>(null);
  const addCard = async (place: 'first' | 'last') => {
    const beside = place === 'first' ? rows[0] : rows.at(-1);
    const { Before, After, Start, End } = OrderObjectPositionTypePB;
    const position = place === 'first' ? (beside ? Before : Start) : beside ? After : End;
    await openNewRow(database, { groupId, rowPosition: { position, objectId: beside?.rowId } });
    // Whoever comes back from its page sees the new card.
    const { current: cards } = scroller;
    if (cards) await scrollTo(place, cards);
  };
  // A column that has been out of sight comes back as it was.
  useLayoutEffect(() => {
    const top = scrolled.get(groupId) ?? 0;
    if (!top) return undefined;
    const scroll = () => scroller.current?.scrollTo({ top });
    scroll();
    // Once more when it is known how long its cards are.
    const frame = requestAnimationFrame(scroll);
    return () => cancelAnimationFrame(frame);
  }, [scrolled, groupId]);

  return (
    <section data-surface className={css.column} aria-label={column.name}>
      <MobileBoardGroupHeader
        database={database}
        column={column}
        groupingField={groupingField}
        onAdd={() => void addCard('first')}
      />
      <div
        className={css.cards}
        ref={scroller}
        onScroll={({ currentTarget }) => scrolled.set(groupId, currentTarget.scrollTop)}
      >
        <ReorderList
          kind="card"
          listId={groupId}
          listName={column.name}
          items={rows}
          idOf={idOf}
          nameOf={nameOf}
          isNamedByContent
          className={css.cardList}
          itemClassName={css.cardPlace}
        >
          {drawCard}
        </ReorderList>
      </div>
      <TapArea className={css.newCard} takesDoubleTapAsOne onTap={() => void addCard('last')}>
        <SvgIcon icon="24x/add" size={18} />
        {t('board.column.createNewCard')}
      </TapArea>
    </section>
  );
});

/** How long the last cards are is known once they are drawn, which moves the end further away. */
async function scrollTo(place: 'first' | 'last', cards: HTMLElement): Promise<void> {
  for (let end = -1; end !== cards.scrollHeight; ) {
    end = cards.scrollHeight;
    cards.scrollTo({ top: place === 'first' ? 0 : end });
    await new Promise(requestAnimationFrame);
  }
  // In a low window it is the board that scrolls.
  cards.querySelector(`li:${place}-child`)?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
}
