import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import css from './logo_title.module.css';

/** The logo with a title under it, in the middle of the height that it is given. */
export function LogoTitle({ title, logoSize }: { title: string; logoSize: number }) {
  return (
    <div className={css.column}>
      <SvgIcon icon="40x/nuvex_logo" size={logoSize} keepColors />
      <StyledText
        as="h1"
        fontSize={24}
        fontWeight={400}
        maxLines={4}
        textAlign="center"
        color="var(--text-strong)"
      >
        {title}
      </StyledText>
    </div>
  );
}
