/*
 * Lists the views of a table in a sheet, where a tap selects one and closes the sheet. The ids and
 * the selection come from the tabs' store, and each row looks up its own view by id. A new view is
 * asked for, created below the table's own view and then chosen like a listed one. The button at
 * the end of a row opens the actions for that view and leaves the selection alone.
 */
import { useEffect } from 'react';
import { useStore } from '~/base/react.ts';
import { HoverIconButton } from '~/ui_kit/elements/icon_buttons.tsx';
import { VerticalSpace } from '~/ui_kit/elements/spaces.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { BottomSheetHeader } from '~/ui_kit/sheet/bottom_sheet.tsx';
import { openSheet, tallSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { pageKindOf } from '~/workspace/pages/page_kinds.ts';
import { useView } from '~/workspace/views/use_view.ts';
import { nameColor, viewName } from '~/workspace/views/view_icon.tsx';
import type { DatabaseTabs } from '../tabs/database_tabs.ts';
import { askForNewView } from './create_database_view_screen.tsx';
import { createLinkedView } from './create_linked_view.ts';
import { openDatabaseViewActions } from './database_view_actions_sheet.tsx';
import css from './database_view_list_sheet.module.css';

/** All views of a table. Among them one chooses, changes and makes them. */
function DatabaseViewListSheet({ tabs }: { tabs: DatabaseTabs }) {
  const { viewIds, selectedId } = useStore(tabs);
  const page = usePage();
  const isGone = useView(tabs.viewId) === undefined;
  // Once the table's own view is no longer found, the sheet has nothing to list and closes itself.
  // That happens in an effect, because closing a page while it is being drawn would be a side
  // effect of rendering.
  useEffect(() => {
    if (isGone) void page.close();
  }, [isGone, page]);
  const choose = (viewId: string) => {
    tabs.select(viewId);
    void page.close();
  };
  // Without an answer nothing is sent, and after a failure nothing is selected. In both cases the
  // sheet stays open with the selection it had.
  const create = async () => {
    const view = await askForNewView();
    const created = view && (await createLinkedView(tabs.viewId, view));
    if (created?.kind === 'success') choose(created.value.id);
  };
  return (
    <>
      <BottomSheetHeader title={t('grid.settings.viewList', { count: viewIds.length })} withDoneButton />
      {viewIds.map((viewId, index) => (
        <DatabaseViewListItem
          key={viewId}
          viewId={viewId}
          showTopBorder={index === 0}
          isSelected={viewId === selectedId}
          onTap={() => choose(viewId)}
        />
      ))}
      <VerticalSpace height={20} />
      <NuvexOptionTile.Text
        title={t('grid.settings.createView')}
        leading={<SvgIcon icon="16x/add" size={20} />}
        onTap={() => void create()}
      />
    </>
  );
}

interface DatabaseViewListItemProps {
  readonly viewId: string;
  readonly showTopBorder: boolean;
  readonly isSelected: boolean;
  readonly onTap: () => void;
}

/**
 * An id can be listed while its view isn't found; such a row draws nothing.
 */
function DatabaseViewListItem({ viewId, showTopBorder, isSelected, onTap }: DatabaseViewListItemProps) {
  const view = useView(viewId);
  if (!view) return null;
  return (
    <NuvexOptionTile.Text
      title={viewName(view)}
      textColor={nameColor(view)}
      showTopBorder={showTopBorder}
      isCurrent={isSelected}
      leading={<SvgIcon icon={pageKindOf(view).icon} size={20} />}
      trailing={
        <>
          {isSelected && <SvgIcon className={css.check} icon="16x/m_blue_check" size={20} keepColors />}
          <HoverIconButton
            icon={<SvgIcon icon="16x/three-dots" size={20} />}
            tooltipText={t('button.more')}
            width={30}
            onPressed={() => void openDatabaseViewActions(view)}
          />
        </>
      }
      onTap={onTap}
    />
  );
}

/**
 * This title is counted once, at the opening. The header within the sheet counts again whenever
 * the store changes.
 */
export const openDatabaseViewList = (tabs: DatabaseTabs): Promise<void> =>
  openSheet(() => <DatabaseViewListSheet tabs={tabs} />, {
    title: t('grid.settings.viewList', { count: tabs.state.viewIds.length }),
    ...tallSheet,
  });
