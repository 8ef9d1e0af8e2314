/*
 * Mounts a bare grid in which two virtualizers, one for rows and one for columns, follow the same
 * scroll element. Each render draws the rows and columns in view plus the overscan, as absolutely
 * placed boxes inside a box with the size of the whole table. The theme is applied before the
 * clock is read, so the noted time covers React's work and the first paint but not the theming.
 */
import '~/ui_kit/theme/base.css';
import { useVirtualizer } from '@tanstack/react-virtual';
import { useRef } from 'react';
import { createRoot } from 'react-dom/client';
import { applyTheme } from '~/ui_kit/theme/apply_theme.ts';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';
import { cellText, fieldCount, rowCount, timeFirstRows } from './sample_table.ts';

/** A table as the library's guide builds one, with its texts at hand. */
function PlainTable() {
  const scroller = useRef<HTMLDivElement>(null);
  const getScrollElement = () => scroller.current;
  // Nothing measures the rows, so 52 must stay equal to the height in the styles below. The full
  // height is 100,000 × 52 = 5,200,000 px.
  const rows = useVirtualizer({ count: rowCount, getScrollElement, estimateSize: () => 52, overscan: 5 });
  const columns = useVirtualizer({
    horizontal: true,
    count: fieldCount,
    getScrollElement,
    estimateSize: () => 200,
    overscan: 1,
  });
  return (
    <div ref={scroller} data-scroller style={{ height: '100%', overflow: 'auto' }}>
      <div style={{ position: 'relative', width: columns.getTotalSize(), height: rows.getTotalSize() }}>
        {rows.getVirtualItems().map((row) => (
          <div
            key={row.key}
            style={{ position: 'absolute', top: 0, height: 52, transform: `translateY(${row.start}px)` }}
          >
            {columns.getVirtualItems().map((column) => (
              <div
                key={column.key}
                style={{
                  position: 'absolute',
                  width: 200,
                  height: 52,
                  padding: '15px 14px',
                  border: '1px solid #ecedf1',
                  transform: `translateX(${column.start}px)`,
                }}
              >
                {cellText(row.index, column.index)}
              </div>
            ))}
          </div>
        ))}
      </div>
    </div>
  );
}

applyTheme(defaultTheme, 'light');
const start = performance.now();
createRoot(document.getElementById('root')!).render(<PlainTable />);
timeFirstRows(() => start);
