/*
 * Gathers the settings of one view in a sheet, some changed in place and some behind tiles that
 * open further sheets. Name and layout belong to the page and are sent as updates of the view,
 * while properties, filters and sorts are read from its database. The screen doesn't put the new
 * values in place itself: it draws what the view cache and the database's store tell it.
 */
import { useStore } from '~/base/react.ts';
import { send } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { VerticalSpace } from '~/ui_kit/elements/spaces.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { OpeningTile } from '~/ui_kit/option_tile/opening_tile.tsx';
import { openSheet, tallSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { pageKindOf } from '~/workspace/pages/page_kinds.ts';
import { useView } from '~/workspace/views/use_view.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { isVisible } from '../../core/fields/field_info.ts';
import { useDatabase } from '../../core/use_database.ts';
import { NameTile } from '../fields/name_tile.tsx';
import { openPropertiesList } from '../fields/properties_list.tsx';
import { DatabaseLayoutPicker } from '../view_list/database_layout_picker.tsx';
import { openCalendarSettings } from './calendar_layout_settings_screen.tsx';
import { FiltersAndSorts } from './filters_and_sorts.tsx';

/** The settings of one view of a table: its name, how it shows the table, its properties, and what picks and orders its rows. */
function EditDatabaseViewScreen({ view: opened }: { view: View }) {
  // The view given at the opening stands in only while the cache has none. Using the cached one
  // lets a new name or layout show here, and the calendar tile come and go with the layout.
  const view = useView(opened.id) ?? opened;
  const { id: viewId } = view;
  const database = useDatabase(viewId);
  const fields = useStore(database, ({ fields }) => fields);
  return (
    <>
      <NameTile
        label={t('grid.settings.viewName')}
        hint={t(pageKindOf(view).name)}
        name={view.name}
        place={{ kind: 'pageName', viewId }}
        takesFocus
        showTopBorder={false}
        onChanged={(name) => runCommand(send('UpdateView', { viewId, name }))}
      />
      <VerticalSpace height={20} />
      <OpeningTile
        title={t('grid.settings.databaseLayout')}
        leading={<SvgIcon icon="16x/card_view" size={20} />}
        value={t(pageKindOf(view).name)}
        onTap={() => void chooseLayout(view)}
      />
      {view.layout === ViewLayoutPB.Calendar && (
        <OpeningTile
          title={t('grid.settings.calendarSettings')}
          leading={<SvgIcon icon="16x/date" size={20} />}
          showTopBorder={false}
          onTap={() => void openCalendarSettings(viewId)}
        />
      )}
      <OpeningTile
        title={t('grid.settings.properties')}
        leading={<SvgIcon icon="16x/disorder_list" size={20} />}
        showTopBorder={false}
        value={t('grid.settings.numberOfVisibleFields', { count: fields.filter(isVisible).length })}
        onTap={() => void openPropertiesList({ viewId, showNewPropertyButton: true })}
      />
      <FiltersAndSorts database={database} />
    </>
  );
}

/** The rows stay; what the new layout needs, such as a date for a calendar, the core adds. */
async function chooseLayout({ id: viewId, layout: before }: View): Promise<void> {
  // The sheet's close function serves as the picker's callback, so one tap both chooses and
  // closes, and the promise resolves to the tapped layout. No Done button is needed.
  const layout = await openSheet<ViewLayoutPB>(
    (close) => <DatabaseLayoutPicker selected={before} onChanged={close} />,
    {
      title: t('grid.settings.layout'),
      withDragHandle: true,
      withHeader: true,
      withCloseButton: true,
      withDivider: false,
    },
  );
  // Layouts are enum numbers, and 0 would count as false, so the check is against undefined
  // itself. Leaving the sheet, or tapping the layout that was already set, sends nothing.
  if (layout !== undefined && layout !== before) await runCommand(send('UpdateView', { viewId, layout }));
}

/**
 * The view needs to be known only as it is now, since the screen follows later changes by its id.
 */
export const openEditDatabaseView = (view: View): Promise<void> =>
  openSheet(() => <EditDatabaseViewScreen view={view} />, {
    ...tallSheet,
    title: t('grid.settings.editView'),
    withHeader: true,
    withDoneButton: true,
    withDivider: false,
  });
