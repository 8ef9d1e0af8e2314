import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import css from './logo_page.module.css';

/** The logo alone, exactly where index.html has it, so that the start looks like one picture. */
export function LogoPage() {
  return (
    <main className={css.page} aria-busy="true">
      <SvgIcon icon="40x/nuvex_logo" size={64} keepColors />
    </main>
  );
}
