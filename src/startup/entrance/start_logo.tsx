import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import css from './start_logo.module.css';

/** The logo as index.html shows it, too. */
export const StartLogo = () => (
  <div className={css.logo}>
    <SvgIcon icon="40x/nuvex_logo" size={64} keepColors />
  </div>
);
