import { useLayoutEffect, useRef } from 'react';
import { longestShortText } from '~/base/short_text.ts';
import { send } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { DraftTextField } from '~/ui_kit/draft_text_field/draft_text_field.tsx';
import { VerticalSpace } from '~/ui_kit/elements/spaces.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { type IconName, SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { OptionTileBox } from '~/ui_kit/option_tile/option_tile_box.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { pageKindOf } from '~/workspace/pages/page_kinds.ts';
import { useView } from '~/workspace/views/use_view.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import type { ViewLayoutPB } from '~proto/folder_pb.ts';
import { DatabaseLayoutPicker } from '../view_list/database_layout_picker.tsx';
import css from './view_settings.module.css';

/** The settings of one view of a table: its name, how it shows the table, and its properties. */
function EditDatabaseViewScreen({ view: opened }: { view: View }) {
  const view = useView(opened.id) ?? opened;
  return (
    <>
      <DatabaseViewNameField view={view} />
      <VerticalSpace height={20} />
      <DatabaseViewSettingRow
        icon="16x/card_view"
        title={t('grid.settings.databaseLayout')}
        value={t(pageKindOf(view).name)}
        showTopBorder
        onTap={() => void chooseLayout(view)}
      />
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

interface DatabaseViewSettingRowProps {
  readonly icon: IconName;
  readonly title: string;
  /** What is set at present. */
  readonly value?: string;
  readonly showTopBorder?: boolean;
  readonly onTap: () => void;
}

const DatabaseViewSettingRow = ({
  icon,
  title,
  value,
  showTopBorder = false,
  onTap,
}: DatabaseViewSettingRowProps) => (
  <NuvexOptionTile.Text
    title={title}
    showTopBorder={showTopBorder}
    leading={<SvgIcon icon={icon} size={20} />}
    trailing={
      value !== undefined && (
        <span className={css.value}>
          <StyledText fontSize={16} color="var(--text-2)">
            {value}
          </StyledText>
          <SvgIcon icon="16x/arrow_right" size={20} />
        </span>
      )
    }
    onTap={onTap}
  />
);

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
    withDragHandle: true,
    withHeader: true,
    withDoneButton: true,
    withDivider: false,
    draggable: true,
    startFraction: 0.98,
    minFraction: 0.98,
    maxFraction: 0.98,
  });
