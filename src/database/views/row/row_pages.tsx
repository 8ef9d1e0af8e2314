import { type CSSProperties, type Ref, useDeferredValue } from 'react';
import type { RowInfo } from '../../core/rows/row_info.ts';
import { MobileRowDetailBody, type RowDetailProps } from './mobile_row_detail_body.tsx';
import css from './row_pages.module.css';

interface RowPagesProps extends Omit<RowDetailProps, 'isShown'> {
  readonly ref: Ref<HTMLDivElement>;
  /** Undefined at the ends of the list. */
  readonly before: RowInfo | undefined;
  readonly after: RowInfo | undefined;
}

/** The row on screen, with its neighbours beside it, where they can be pulled in. */
export const RowPages = ({ ref, row, before, after, ...body }: RowPagesProps) => (
  <div ref={ref} className={css.pages}>
    {before && <RowPlace key={before.rowId} {...body} row={before} place={-1} />}
    <RowPlace key={row.rowId} {...body} row={row} place={0} />
    {after && <RowPlace key={after.rowId} {...body} row={after} place={1} />}
  </div>
);

/** A neighbour is drawn after the row on screen, which nobody shall wait for. */
function RowPlace({ place, ...body }: Omit<RowDetailProps, 'isShown'> & { readonly place: -1 | 0 | 1 }) {
  const isShown = place === 0;
  const isDrawn = useDeferredValue(true, isShown);
  return (
    <div
      className={css.place}
      data-place={place}
      style={{ '--place': place } as CSSProperties}
      inert={!isShown}
      aria-hidden={!isShown || undefined}
    >
      {(isShown || isDrawn) && (
        <MobileRowDetailBody {...body} isShown={isShown} takesFocus={isShown && body.takesFocus} />
      )}
    </div>
  );
}
