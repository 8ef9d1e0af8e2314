/*
 * Shows the four kinds of option tile and an empty-state notice as samples that can be tried out.
 * Taps and typing go into two pieces of local state, which flow back into the tiles as their
 * values.
 */
import { useState } from 'react';
import { Sample } from '../gallery/sample.tsx';
import { SvgIcon } from '../icons/svg_icon.tsx';
import { MobileStateContainer } from '../state_container/mobile_state_container.tsx';
import { ChoiceGroup } from './choice_group.tsx';
import { NuvexOptionTile } from './nuvex_option_tile.tsx';

/**
 * A text tile without `onTap` is a plain `div`; this handler makes it a tap area, though a tap
 * changes nothing.
 */
const nothing = () => {};

export default function OptionTiles() {
  // Shared by two tiles: switching the toggle off also unticks "Board", while a tap on "Board" can
  // only switch it on again.
  const [isOn, setOn] = useState(true);
  const [name, setName] = useState('');
  return (
    <>
      <Sample name="NuvexOptionTile: Text, Checkbox, Toggle, TextField">
        <div style={{ flex: 1 }}>
          <NuvexOptionTile.Text
            title="Reminder"
            onTap={nothing}
            trailing={<SvgIcon icon="16x/arrow_right" size={18} />}
          />
          <ChoiceGroup label="Layout">
            <NuvexOptionTile.Checkbox
              title="Board"
              isSelected={isOn}
              onTap={() => setOn(true)}
              leading={<SvgIcon icon="16x/board" size={20} />}
              showTopBorder={false}
            />
          </ChoiceGroup>
          <NuvexOptionTile.Toggle title="Include time" value={isOn} onChanged={setOn} showTopBorder={false} />
          <NuvexOptionTile.TextField
            label="Name"
            hint="Name of the property"
            text={name}
            onTextChanged={setName}
            showTopBorder={false}
          />
        </div>
      </Sample>
      <Sample name="MobileStateContainer.Info">
        <MobileStateContainer.Info
          emoji="⭐"
          title="No favorites yet"
          description="Pages that you mark with a star are kept here."
        />
      </Sample>
    </>
  );
}
