/*
 * Shows one row at a time, beginning with the one in the page's address, and lets people go on to
 * its neighbours without leaving the page. The id of the shown row is the state that the rest
 * hangs on: turning sets it, the address follows it, and the row, its place among the others and a
 * failure are looked up with it. The bar and the body are drawn apart, so in a wide window the
 * pager gets into the bar by a portal, into an element that the bar hands up.
 */
import { type Ref, useCallback, useEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { useStore } from '~/base/react.ts';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { AppBarMoreButton } from '~/ui_kit/app_bar/app_bar_buttons.tsx';
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { aboveKeyboard, useKeyboardInset } from '~/ui_kit/sheet/keyboard_inset.ts';
import { useCloseOnce, useIsOnTop, usePage } from '~/ui_kit/stack/use_page.ts';
import { LoadFailure } from '~/ui_kit/state_container/load_failure.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { useWidePart } from '~/ui_kit/wide/use_wide_part.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { CellProps } from '../../cells/cell_kind.ts';
import { unread } from '../../core/cells/cell_data.ts';
import type { RowInfo } from '../../core/rows/row_info.ts';
import { useCellData, useDatabase } from '../../core/use_database.ts';
import { WhenOpen } from '../when_open.tsx';
import { type RowDetailProps, wideRow } from './mobile_row_detail_body.tsx';
import css from './mobile_row_detail_page.module.css';
import { rowAddress } from './open_row.ts';
import { openRowActions } from './row_actions.tsx';
import { RowDetailPagerBar } from './row_detail_pager_bar.tsx';
import { RowPages } from './row_pages.tsx';
import { useFreeLowerEnd } from './use_free_lower_end.ts';
import { useShownRow } from './use_shown_row.ts';
import { useTurning } from './use_turning.ts';

/** A row as a page, between the view's other rows. */
export function MobileRowDetailPage() {
  const page = usePage();
  const viewId = page.parameters.get('viewId') ?? '';
  const database = useDatabase(viewId);
  const [rowId, show] = useState(page.parameters.get('rowId') ?? '');
  // Turning to a neighbour changes only the state, so the address is brought after it. Otherwise
  // it would go on naming the row that the page was opened with.
  useEffect(() => page.readdress(rowAddress({ viewId, rowId })), [page, viewId, rowId]);
  const shown = useShownRow(database, rowId, show);
  const { row, failure, tryAgain, isGone } = shown;
  useCloseOnce(isGone);
  useClosedByEscape();
  const title = useStore(database, ({ fields }) => fields.find(({ field }) => field.isPrimary));
  const { part: wide, isAwaited } = useWidePart(wideRow);
  // State and not a ref: the bar's element exists only once it has been drawn, and setting it
  // draws the page again, this time with a place for the portal.
  const [pagerPlace, setPagerPlace] = useState<HTMLElement | null>(null);
  // Stays empty until the row is there and the wide part is no longer awaited. Meanwhile a failure
  // or the sign for waiting takes its place; a row that can be drawn goes before a failure.
  const open = row && !isAwaited && (
    <OpenRow
      database={database}
      {...shown}
      row={row}
      show={show}
      wide={wide}
      pagerPlace={wide && pagerPlace}
    />
  );
  return (
    <main className={css.page}>
      <RowBar title={row && title && { database, row, field: title }} pagerPlace={setPagerPlace} />
      <WhenOpen database={database}>
        {open || (failure ? <LoadFailure failure={failure} onRetry={tryAgain} /> : <Waiting />)}
      </WhenOpen>
    </main>
  );
}

/** A row lies over its table like a sheet. In a text or a field, Escape first ends the writing. */
function useClosedByEscape(): void {
  const page = usePage();
  const isOnTop = useIsOnTop();
  // Listens only while this page is on top, so that an Escape meant for something opened over it
  // doesn't close the row beneath as well.
  useEffect(() => {
    if (!isOnTop) return;
    const pressed = (event: KeyboardEvent) => {
      const { key, target, defaultPrevented } = event;
      // The name has the focus from the start.
      const isWriting =
        target instanceof Element && target.matches('input, textarea') && !target.closest('h1');
      // Whoever has used the key before marks it with `preventDefault`, and then the page stays.
      // The row's name doesn't count as writing, so there the first Escape already closes the
      // page.
      if (key === 'Escape' && !defaultPrevented && !belongsToWord(event) && !isWriting) void page.close();
    };
    document.addEventListener('keydown', pressed);
    return () => document.removeEventListener('keydown', pressed);
  }, [page, isOnTop]);
}

interface RowBarProps {
  /** The cell with the row's name, once it is there. */
  readonly title: CellProps | undefined;
  readonly pagerPlace: Ref<HTMLDivElement>;
}

/** The row's name stands large below the bar. Only the window repeats it. */
function RowBar({ title, pagerPlace }: RowBarProps) {
  // While the name is unread the bar's title stays blank. The placeholder is for a name that has
  // been read and is empty, so it doesn't flash up before a real one.
  const name = useCellData(title, FieldType.RichText);
  const page = usePage();
  const more = useRef<HTMLDivElement>(null);
  const openActions = async ({ database, row }: CellProps) => {
    // Without an answer nothing was done to the row, and the page stays. Otherwise the page closes
    // first, and the message is shown once that is over.
    const done = await openRowActions(database, row.rowId, more.current!);
    if (!done) return;
    await page.close();
    showMessage(t(done === 'DeleteRow' ? 'board.cardDeleted' : 'board.cardDuplicated'));
  };
  return (
    <NuvexAppBar
      givesWay
      leadingType="close"
      title=""
      titleText={name === unread ? '' : name || t('grid.row.titlePlaceholder')}
      showDivider={false}
      actions={
        title && (
          <>
            <div ref={pagerPlace} />
            <div ref={more}>
              <AppBarMoreButton onTap={() => void openActions(title)} />
            </div>
          </>
        )
      }
    />
  );
}

interface OpenRowProps extends Pick<RowDetailProps, 'database' | 'row' | 'wide'> {
  readonly rows: readonly RowInfo[];
  readonly index: number;
  readonly show: (rowId: string) => void;
  /** In the bar, where there is room for the way to the neighbours. */
  readonly pagerPlace: HTMLElement | null | undefined;
}

function OpenRow({ database, row, rows, index, show, wide, pagerPlace }: OpenRowProps) {
  const pages = useRef<HTMLDivElement>(null);
  // A row that isn't among the view's rows has an index below 0 and no neighbours: without the
  // check, -1 + 1 would make the first row its next one. At index 0 of three rows, `beside(-1)` is
  // undefined and `beside(1)` is the second row.
  const beside = (by: number) => (index < 0 ? undefined : rows[index + by]);
  const turn = useTurning(pages, {
    canTurn: (by) => beside(by) !== undefined,
    onTurned: (by) => show(beside(by)!.rowId),
  });
  const [showsHidden, setShowsHidden] = useState(false);
  // Stays the same function from one drawing to the next, so that it alone gives a memoised body
  // no reason to be drawn again.
  const toggleHidden = useCallback(() => setShowsHidden((shows) => !shows), []);
  const [toolbarPlace, setToolbarPlace] = useState<HTMLElement | null>(null);
  const isFree = useFreeLowerEnd(toolbarPlace);
  const covered = useKeyboardInset();
  // Runs at each change of the covered height, as a keyboard that grows can hide the focused
  // element once more. At 0 nothing is covered and nothing scrolls.
  useEffect(() => {
    if (covered) pages.current!.querySelector(':focus')?.scrollIntoView({ block: 'nearest' });
  }, [covered]);
  // Beside a mouse there is a keyboard, so the page takes the focus.
  const takesFocus = useRef(wide !== undefined);
  // Only the first drawing passes on true. The ref changes after it without causing another one,
  // so rows that are turned to later don't take the focus.
  useEffect(() => {
    takesFocus.current = false;
  }, []);
  const pager = index >= 0 && (
    <RowDetailPagerBar index={index} count={rows.length} turn={turn} className={wide?.looks.pager} />
  );
  return (
    <>
      <div className={css.rows}>
        <RowPages
          ref={pages}
          database={database}
          row={row}
          wide={wide}
          takesFocus={takesFocus.current}
          before={beside(-1)}
          after={beside(1)}
          showsHidden={showsHidden}
          onToggleHidden={toggleHidden}
          toolbarPlace={toolbarPlace}
        />
        {pagerPlace ? createPortal(pager, pagerPlace) : isFree && pager}
      </div>
      <div ref={setToolbarPlace} className={css.toolbar} style={{ minBlockSize: aboveKeyboard(covered) }} />
    </>
  );
}
