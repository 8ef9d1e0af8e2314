import { TapArea } from '../elements/tap_area.tsx';
import css from './option_tile.module.css';

interface OptionTileSwitchProps {
  value: boolean;
  /** Without it the switch only shows the value of the row that it stands in. */
  onChanged?: (value: boolean) => void;
  /** What a screen reader calls it. */
  label?: string;
}

export function OptionTileSwitch({ value, onChanged, label }: OptionTileSwitchProps) {
  const drawing = <span className={css.switch} data-on={value || undefined} />;
  if (!onChanged) return drawing;
  return (
    <TapArea role="switch" aria-checked={value} label={label} onTap={() => onChanged(!value)}>
      {drawing}
    </TapArea>
  );
}
