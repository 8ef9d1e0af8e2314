import { send } from '~/bridge/dispatch.ts';
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { currentWriting, t } from '~/ui_kit/translations/index.ts';
import type { ViewPB } from '~proto/folder_pb.ts';
import { viewInRefusal } from '../views/view_cache.ts';
import { type NamedView, viewNameInSentence } from '../views/view_icon.tsx';

interface PagesInside {
  readonly firstInside: readonly NamedView[];
  readonly insideCount: number;
}

/** Asks before a page is gone for good, and names what goes with it. */
export function askToDeleteForGood(
  page: NamedView,
  { firstInside, insideCount }: PagesInside,
): Promise<boolean> {
  const inside = firstInside.map((view) => t('trash.confirmDelete.page', { name: viewNameInSentence(view) }));
  const more = insideCount - inside.length;
  if (more > 0) inside.push(t('trash.confirmDelete.morePages', { count: more }));
  const pages = new Intl.ListFormat(currentWriting()).format(inside);
  return showMobileConfirmDialog({
    title: t('trash.confirmDelete.title', { name: viewNameInSentence(page) }),
    caption: pages ? t('trash.confirmDelete.caption', { pages }) : t('trash.confirmDeleteAll.caption'),
    confirmLabel: t('trash.delete'),
    confirmColor: 'var(--danger)',
  });
}

const mostNamed = 3;

/**
 * The pages inside an open page of the trash, in the form in which the list of the trash has them. This page needn't be
 * in that list: it may lie in another one.
 */
export async function readPagesInside(viewId: string): Promise<PagesInside> {
  const answer = await send('GetView', { value: viewId });
  const view = answer.kind === 'success' ? answer.value : viewInRefusal(answer.failure);
  const all = view?.childViews.flatMap(withThoseInside) ?? [];
  return { firstInside: all.slice(0, mostNamed), insideCount: all.length };
}

const withThoseInside = (view: ViewPB): ViewPB[] => [view, ...view.childViews.flatMap(withThoseInside)];
