/*
 * Opens a sheet with a grid of years and resolves to the one tapped, which closes the sheet. The
 * shown year is marked and scrolled to the middle.
 */
import { TapArea } from '../elements/tap_area.tsx';
import { openSheet } from '../sheet/open_sheet.tsx';
import { t } from '../translations/index.ts';
import css from './choose_year.module.css';

/** Asks for a year: from 1970 or the first day on to 2100, and whatever is near the one that is shown. */
export function chooseYear(shown: number, firstDay?: Date): Promise<number | undefined> {
  // The shown year is always among them: with 2026 shown and a first day in 1900, the list begins
  // at 1900.
  const first = Math.min(1970, firstDay?.getFullYear() ?? shown, shown);
  // From 2081 on, the list grows beyond 2100: 2095 leads to 2115.
  const last = Math.max(2100, shown + 20);
  // Both ends count, hence the 1: 1900 to 2100 makes 201 years.
  const years = Array.from({ length: last - first + 1 }, (_, index) => first + index);
  return openSheet<number>(
    (close) => (
      <div className={css.years}>
        {years.map((year) => (
          <TapArea
            key={year}
            ref={year === shown ? (button) => button?.scrollIntoView({ block: 'center' }) : undefined}
            className={css.year}
            aria-current={year === shown || undefined}
            onTap={() => close(year)}
          >
            {year}
          </TapArea>
        ))}
      </div>
    ),
    { title: t('calendar.quickJumpYear'), withHeader: true, withCloseButton: true, withDragHandle: true },
  );
}
