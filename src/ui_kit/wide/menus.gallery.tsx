/*
 * Shows the menu rows side by side in the gallery, in their plain, disabled, dangerous, switching
 * and opening forms. The switch and the day choice hold real state, so they answer to taps.
 */
import { useState } from 'react';
import { Sample } from '../gallery/sample.tsx';
import { MenuChoices } from './menu_choices.tsx';
import { MenuRow } from './menu_row.tsx';
import { OpeningRow } from './opening_row.tsx';
import { ToggleRow } from './toggle_row.tsx';

const nothing = () => {};
/**
 * Each text serves as value and title at once, so no two may be alike.
 */
const days = ['Saturday', 'Sunday', 'Monday'];

export default function Menus() {
  // Feeds both the title of the opening row and the tick in its list, so a choice shows in both
  // places.
  const [day, setDay] = useState('Sunday');
  const [isOn, setOn] = useState(true);
  return (
    <Sample name="MenuRow, ToggleRow, OpeningRow, MenuChoices">
      <div style={{ inlineSize: 220 }}>
        <MenuRow icon="16x/copy" title="Duplicate" onTap={nothing} />
        <MenuRow icon="16x/hide" title="Hide" disable />
        <ToggleRow title="Include time" value={isOn} onChanged={setOn} />
        <MenuRow icon="16x/delete" title="Delete" isDangerous onTap={nothing} />
        <OpeningRow icon="16x/date" title={day} label="First day" width={140} maxHeight={200}>
          <MenuChoices
            label="First day"
            choices={days.map((value) => ({ value, title: value }))}
            chosen={day}
            onChosen={setDay}
          />
        </OpeningRow>
      </div>
    </Sample>
  );
}
