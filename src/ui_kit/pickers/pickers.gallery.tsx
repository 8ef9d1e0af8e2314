/*
 * A gallery page that shows the pickers one below the other, each in a named sample. The colour
 * and the range live in state here, so that taps on those two samples show their effect. The
 * others get a callback that does nothing: the search field keeps its text by itself, and the grid
 * of buttons has no choice to show.
 */
import { useState } from 'react';
import { SelectOptionColorPB } from '~proto/type_option_pb.ts';
import { Sample } from '../gallery/sample.tsx';
import type { DayRange } from './calendar_month.ts';
import { MobileButtonGrid } from './mobile_button_grid.tsx';
import { MobileSearchField } from './mobile_search_field.tsx';
import { MonthDatePicker } from './month_date_picker.tsx';
import { SelectOptionColorGrid } from './select_option_color_grid.tsx';
import { TimeWheel } from './time_wheel.tsx';

/**
 * For callbacks that a picker requires but whose answer the page doesn't use.
 */
const nothing = () => {};

export default function Pickers() {
  // Goes to the grid as its selected colour and is replaced by the one picked there.
  const [color, setColor] = useState(SelectOptionColorPB.Orange);
  // Months count from 0, so this is 9 to 18 September 2026. As both ends are set, the first tap
  // begins a new range and leaves `end` undefined until the second.
  const [range, setRange] = useState<DayRange>({
    start: new Date(2026, 8, 9),
    end: new Date(2026, 8, 18),
  });
  // The two wheels get the same time, 15:05, so their ways of writing it can be compared. Their
  // key is made from the boolean as text, since React takes no booleans for keys.
  return (
    <>
      <Sample name="MobileSearchField">
        <div style={{ flex: 1 }}>
          <MobileSearchField onChanged={nothing} />
        </div>
      </Sample>
      <Sample name="MonthDatePicker, with a range">
        <div style={{ flex: 1 }}>
          <MonthDatePicker range={range} onRangeSelected={setRange} />
        </div>
      </Sample>
      <Sample name="TimeWheel, by 24 hours and by halves of the day">
        {[true, false].map((uses24Hours) => (
          <div key={`${uses24Hours}`} style={{ flex: 1 }}>
            <TimeWheel time={{ hours: 15, minutes: 5 }} uses24Hours={uses24Hours} onPicked={nothing} />
          </div>
        ))}
      </Sample>
      <Sample name="SelectOptionColorGrid">
        <div style={{ flex: 1 }}>
          <SelectOptionColorGrid selectedColor={color} onSelected={setColor} />
        </div>
      </Sample>
      <Sample name="MobileButtonGrid">
        <div style={{ flex: 1 }}>
          <MobileButtonGrid
            onTap={nothing}
            items={[
              { value: 1, icon: '16x/text', label: 'Text', backgroundColor: 'var(--tint1)' },
              { value: 2, icon: '16x/number', label: 'Number', backgroundColor: 'var(--tint2)' },
              { value: 3, icon: '16x/date', label: 'Date', backgroundColor: 'var(--tint5)' },
              { value: 4, icon: '16x/checkbox', label: 'Checkbox', backgroundColor: 'var(--tint7)' },
            ]}
          />
        </div>
      </Sample>
    </>
  );
}
