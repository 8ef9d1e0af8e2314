/*
 * Opens the sheet that moves one page, either step by step among its siblings or to another parent
 * through two further buttons. Both buttons only work out a parent id and give it to `putInto`,
 * which unfolds the tree down to it and then stores the move. Positions are told to `movePage` as
 * the sibling that comes before, so the code here turns places in a list into a `prevId`.
 */
import { services } from '~/base/services.ts';
import { BottomSheetActionButton } from '~/ui_kit/action_sheet/action_list.tsx';
import { openMoveSheet } from '~/ui_kit/action_sheet/move_sheet.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { showsTable } from '~/workspace/pages/page_kinds.ts';
import { unfoldDownTo } from '~/workspace/tree/expanded_views.ts';
import { isWithin, topLevelOf } from '~/workspace/tree/view_drop.ts';
import { movePage } from '~/workspace/views/change_page.ts';
import { PagePicker, pagePickerSheet } from '~/workspace/views/page_picker.tsx';
import { useChildIds, useView } from '~/workspace/views/use_view.ts';
import { type View, viewCacheKey } from '~/workspace/views/view_cache.ts';
import { viewName } from '~/workspace/views/view_icon.tsx';
import { showChosenRow } from './show_chosen_row.ts';

/** Lets people put a page elsewhere in the tree, also into another page or out of all. */
export function openMovePage(page: View): Promise<void> {
  const { view, childIds } = services.get(viewCacheKey);
  const putInto = (newParentId: string) => {
    // Before the page is there: as soon as it has its new place, the sheet scrolls to its row.
    unfoldDownTo(newParentId);
    // The last known child becomes the previous one, so the page lands at the end: with children A
    // and B, `prevId` is B. Without known children it is undefined.
    void movePage(page.id, { newParentId, prevId: childIds(newParentId)?.at(-1) });
  };
  return openMoveSheet({
    id: page.id,
    name: viewName(page),
    // Goes through the live view instead of `page.parentViewId`, because the page can get another
    // parent while the sheet is open and the order must then be that of its new siblings.
    useOrder: () => useChildIds(useView(page.id)?.parentViewId ?? '') ?? [],
    takePlaceOf: (otherId) => {
      const newParentId = view(page.id)?.parentViewId ?? '';
      const siblings = childIds(newParentId) ?? [];
      // The place is taken from the list with the page still in it, the previous sibling from the
      // list without it. That works both ways: in A B C D, A taking the place of C has place 2,
      // the others are B C D, and `others[1]` is C, which gives B C A D. D taking the place of B
      // has place 1, follows A, and gives A D B C. For place 0 the index is -1, so there is no
      // previous sibling.
      const place = siblings.indexOf(otherId);
      const others = siblings.filter((id) => id !== page.id);
      void movePage(page.id, { newParentId, prevId: others[place - 1] });
    },
    show: showChosenRow,
    further: [
      <IntoPageButton key="into" page={page} onChosen={putInto} />,
      <TopLevelButton key="top" page={page} onChosen={putInto} />,
    ],
  });
}

interface PlaceButtonProps {
  readonly page: View;
  readonly onChosen: (parentId: string) => void;
}

function IntoPageButton({ page, onChosen }: PlaceButtonProps) {
  const { view } = services.get(viewCacheKey);
  const choose = async () => {
    // Leaves out pages that show a table, and the page itself with all below it: a page put into
    // its own subtree would make a loop.
    const mayHoldIt = (other: View) => !showsTable(other) && !isWithin(other.id, page.id, view);
    const chosen = await openSheet<View>((close) => <PagePicker isOffered={mayHoldIt} onChosen={close} />, {
      ...pagePickerSheet,
      title: t('drag.intoPage'),
    });
    // Closing the picker without a choice gives undefined, and the page stays where it is.
    if (chosen) onChosen(chosen.id);
  };
  return (
    <BottomSheetActionButton icon="16x/m_aa_indent" label={t('drag.intoPage')} onTap={() => void choose()} />
  );
}

function TopLevelButton({ page, onChosen }: PlaceButtonProps) {
  const { view } = services.get(viewCacheKey);
  // Follows the page's current parent, so the target is right again after each move. While the
  // parent is not in the cache there is no `onTap`.
  const parent = useView(useView(page.id)?.parentViewId ?? '');
  return (
    <BottomSheetActionButton
      icon="16x/m_aa_outdent"
      label={t('drag.toTopLevel')}
      onTap={parent && (() => onChosen(topLevelOf(parent, view)))}
    />
  );
}
