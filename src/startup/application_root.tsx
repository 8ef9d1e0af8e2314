import { StackHost } from '~/ui_kit/stack/stack_host.tsx';
import { routeTable } from './route_table.tsx';

/** The outermost element of a run: it wears the theme and holds everything that is open. */
export function ApplicationRoot() {
  return <StackHost table={routeTable} />;
}
