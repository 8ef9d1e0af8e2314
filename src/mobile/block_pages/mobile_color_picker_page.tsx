/*
 * Lists the block colours with a sample of each, marks the current one and closes the page with
 * the one that is tapped. The page is given only an id in `color`, but hands back the whole
 * colour.
 */
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { PickerPage } from '~/ui_kit/pickers/picker_page.tsx';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { type BlockColor, blockColors } from '~/ui_kit/theme/block_colors.ts';
import css from './block_pages.module.css';

/** Chooses a colour for a block, and closes with it. */
export function MobileColorPickerPage() {
  const page = usePage<BlockColor>();
  const colors = blockColors();
  // Without the parameter the first colour counts as chosen, which needs a list that isn't empty.
  // An id that fits no colour leaves all rows unmarked.
  const current = page.parameters.get('color') ?? colors[0]!.id;
  return (
    <PickerPage title={page.parameters.get('title') ?? ''}>
      {colors.map((option) => (
        <NuvexOptionTile.Checkbox
          key={option.id}
          title={option.name}
          leading={<span data-sample className={css.dot} style={{ background: option.color }} />}
          backgroundColor="transparent"
          showTopBorder={false}
          isSelected={option.id === current}
          onTap={() => void page.close(option)}
        />
      ))}
    </PickerPage>
  );
}
