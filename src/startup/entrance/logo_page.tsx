import css from './logo_page.module.css';
import { StartLogo } from './start_logo.tsx';

/** The logo alone, exactly where index.html has it, so that the start looks like one picture. */
export function LogoPage() {
  return (
    <main className={css.page} aria-busy="true">
      <StartLogo />
    </main>
  );
}
