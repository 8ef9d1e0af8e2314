import type { ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { applyTheme } from '../theme/apply_theme.ts';
import { defaultTheme } from '../theme/built_in_themes.ts';
import type { RouteTable } from './route_table.ts';
import { StackHost } from './stack_host.tsx';

/**
 * For tests in the browser: shows the app's stack with these routes, or with one page. Returns what
 * takes it off the screen again.
 */
export function showInTest(shown: RouteTable | ReactNode): () => void {
  const isTable = typeof shown === 'object' && shown !== null && 'routes' in shown;
  const table: RouteTable = isTable
    ? shown
    : { routes: { '/': { page: () => shown } }, missing: () => shown };
  if (!isTable) history.replaceState(null, '', '/');
  const place = document.createElement('div');
  applyTheme(defaultTheme, 'light');
  document.body.append(place);
  const root = createRoot(place);
  root.render(<StackHost table={table} />);
  return () => {
    root.unmount();
    place.remove();
  };
}
