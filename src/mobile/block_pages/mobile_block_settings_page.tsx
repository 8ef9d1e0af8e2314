/*
 * Shows the actions named in the page's `actions` parameter as rows, in the order of the names.
 * `readBlockActions` reads them during rendering, so an unknown name throws there. A tap changes
 * nothing in the block here: it closes the page with the name of the action as the result.
 */
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { RowButton } from '~/ui_kit/elements/row_button.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import css from './block_pages.module.css';
import { blockActionRows, type MobileBlockActionType, readBlockActions } from './mobile_block_action_type.ts';

/** Lists what can be done with a block, and closes with the action that is tapped. */
export function MobileBlockSettingsPage() {
  const page = usePage<MobileBlockActionType>();
  // Label and icon come from the same table that the names were checked against, so each action
  // that gets this far has both.
  return (
    <main className={css.page}>
      <NuvexAppBar titleText={t('titleBar.actions')} />
      <ul className={css.choices}>
        {readBlockActions(page.parameters.get('actions')).map((action) => (
          <li key={action}>
            <RowButton
              fillRow
              margin="18px 12px"
              radius={0}
              leftIconSize={24}
              iconPadding={12}
              leftIcon={<SvgIcon icon={blockActionRows[action].icon} size={24} color="var(--icon-2)" />}
              onTap={() => void page.close(action)}
            >
              <StyledText fontSize={16} lineHeight={24}>
                {t(blockActionRows[action].label)}
              </StyledText>
            </RowButton>
          </li>
        ))}
      </ul>
    </main>
  );
}
