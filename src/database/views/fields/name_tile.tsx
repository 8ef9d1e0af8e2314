import { OptionTileBox, type TileFrame } from '~/ui_kit/option_tile/option_tile_box.tsx';
import css from './fields.module.css';
import { NameInput, type NameInputProps } from './name_input.tsx';

/** A row that holds the name of a field or of an option. */
export const NameTile = (props: NameInputProps & TileFrame) => (
  <OptionTileBox {...props}>
    <NameInput {...props} className={css.name} />
  </OptionTileBox>
);
