import { useLayoutEffect, useRef } from 'react';
import { longestShortText } from '~/base/short_text.ts';
import { send } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { DraftTextField } from '~/ui_kit/draft_text_field/draft_text_field.tsx';
import { VerticalSpace } from '~/ui_kit/elements/spaces.tsx';
import { OptionTileBox } from '~/ui_kit/option_tile/option_tile_box.tsx';
import { openSheet, tallSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { pageKindOf } from '~/workspace/pages/page_kinds.ts';
import { useView } from '~/workspace/views/use_view.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { DatabaseLayoutPicker } from '../view_list/database_layout_picker.tsx';
import { openCalendarSettings } from './calendar_layout_settings_screen.tsx';
import { SettingRow } from './setting_row.tsx';
import css from './view_settings.module.css';

/** The settings of one view of a table: its name, how it shows the table, and its properties. */
function EditDatabaseViewScreen({ view: opened }: { view: View }) {
  const view = useView(opened.id) ?? opened;
  return (
    <>
      <DatabaseViewNameField view={view} />
      <VerticalSpace height={20} />
      <SettingRow
        icon="16x/card_view"
        title={t('grid.settings.databaseLayout')}
        value={t(pageKindOf(view).name)}
        showTopBorder
        onTap={() => void chooseLayout(view)}
      />
      {view.layout === ViewLayoutPB.Calendar && (
        <SettingRow
          icon="16x/date"
          title={t('grid.settings.calendarSettings')}
          onTap={() => void openCalendarSettings(view.id)}
        />
      )}
    </>
  );
}

function DatabaseViewNameField({ view: { id: viewId, name } }: { view: View }) {
  const field = useRef<HTMLInputElement>(null);
  useLayoutEffect(() => field.current!.focus({ preventScroll: true }), []);
  return (
    <OptionTileBox showTopBorder={false}>
      <DraftTextField
        ref={field}
        className={css.name}
        aria-label={t('grid.settings.viewName')}
        placeholder={t('grid.title.placeholder')}
        text={name}
        place={{ kind: 'pageName', viewId }}
        maxLength={longestShortText}
        onSave={(text) => runCommand(send('UpdateView', { viewId, name: text }))}
        onSubmitted={() => field.current?.blur()}
      />
    </OptionTileBox>
  );
}

/** The rows stay; what the new layout needs, such as a date for a calendar, the core adds. */
async function chooseLayout({ id: viewId, layout: before }: View): Promise<void> {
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
  if (layout !== undefined && layout !== before) await runCommand(send('UpdateView', { viewId, layout }));
}

export const openEditDatabaseView = (view: View): Promise<void> =>
  openSheet(() => <EditDatabaseViewScreen view={view} />, {
    title: t('grid.settings.editView'),
    ...tallSheet,
    withHeader: true,
    withDoneButton: true,
    withDivider: false,
  });
