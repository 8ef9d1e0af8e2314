import { RenameSheetEditor } from '~/ui_kit/action_sheet/rename_sheet_editor.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { useShownAboveSheet } from '~/ui_kit/sheet/show_above_sheet.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { renamePage } from '~/workspace/views/change_page.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import { ownName, viewName } from '~/workspace/views/view_icon.tsx';
import { showChosenRowAboveKeyboard } from './show_chosen_row.ts';

/** Asks for a page's new name and stores it. */
export function RenameView({ view, close }: { view: View; close: () => void }) {
  useShownAboveSheet(showChosenRowAboveKeyboard);
  const name = viewName(view);
  const rename = (newName: string) => {
    // The first words of the text can be kept as the name, but not the word that is shown for pages without either.
    if (newName !== name || ownName(view)) void renamePage(view.id, newName);
    close();
  };
  return (
    <RenameSheetEditor
      name={name}
      place={{ kind: 'pageName', viewId: view.id }}
      stored={view.name}
      onRename={rename}
    />
  );
}

export const openRenameSheet = (view: View): Promise<void> =>
  openSheet((close) => <RenameView view={view} close={close} />, {
    title: t('button.rename'),
    withDragHandle: true,
    backgroundColor: 'var(--raised)',
  });
