/*
 * Shows a single text field in the app's theme, with no worker and no core behind it, as something
 * to hold typing in the grid against.
 */
import '~/ui_kit/theme/base.css';
import { createRoot } from 'react-dom/client';
import { DraftTextField } from '~/ui_kit/draft_text_field/draft_text_field.tsx';
import { StackHost } from '~/ui_kit/stack/stack_host.tsx';
import { applyTheme } from '~/ui_kit/theme/apply_theme.ts';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';

/** An empty text field, and nothing else. */
applyTheme(defaultTheme, 'light');
const page = () => <DraftTextField place={null} aria-label="Text" text="" onSave={() => {}} />;
createRoot(document.getElementById('root')!).render(
  <StackHost table={{ routes: { '/field.html': { page } }, missing: page }} />,
);
// Set at once, as there is no answer to wait for here.
document.body.dataset.opened = '0';
