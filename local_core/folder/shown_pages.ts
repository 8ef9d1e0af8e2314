import type { Handlers } from '../engine/handlers.ts';
import { viewWithChildren } from './tree.ts';
import { presentView, type View } from './views.ts';

/** What the screen of a page asks as it opens and closes. */
export const shownPages: Handlers = {
  GetView({ store }, { value }) {
    const describe = (view: View) => viewWithChildren(store, view);
    return describe(presentView(store, value, describe));
  },

  /** A database stays open: a page, a tab and an embedded block may each show it. */
  CloseView() {},
};
