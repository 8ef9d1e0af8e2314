import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { RowButton } from '~/ui_kit/elements/row_button.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { type BlockColor, blockColors } from '~/ui_kit/theme/block_colors.ts';
import css from './block_pages.module.css';

/** Chooses a colour for a block, and closes with it. */
export function MobileColorPickerPage() {
  const page = usePage<BlockColor>();
  return (
    <main className={css.page}>
      <NuvexAppBar titleText={page.parameters.get('title') ?? ''} />
      <ul className={css.choices}>
        {blockColors().map((option) => (
          <li key={option.id}>
            <RowButton
              fillRow
              margin="16px 12px"
              radius={0}
              leftIconSize={36}
              iconPadding={12}
              leftIcon={<span data-sample className={css.dot} style={{ background: option.color }} />}
              style={{ blockSize: 56 }}
              onTap={() => void page.close(option)}
            >
              <StyledText fontSize={16} lineHeight={24}>
                {option.name}
              </StyledText>
            </RowButton>
          </li>
        ))}
      </ul>
    </main>
  );
}
