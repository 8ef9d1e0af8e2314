/*
 * Lays out the trash as a table, with two buttons for all pages above it and two in each row. Rows
 * and placeholder both come from `useTrash`, and the placeholder stands below the table, so the
 * column heads stay in sight while the trash loads, fails or is empty. Each button leads to an
 * action that asks first, restoring a single page included, which the narrow list does without a
 * question. `Moment` writes the times in the person's own formats.
 */
import { dateOfSeconds } from '~/base/calendar_day.ts';
import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { formatDateWithTime } from '~/settings/format_date.ts';
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { HoverIconButton } from '~/ui_kit/elements/icon_buttons.tsx';
import { RowButton } from '~/ui_kit/elements/row_button.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { type IconName, SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { NameInLine } from '~/workspace/views/name_in_line.tsx';
import { nameColor } from '~/workspace/views/view_icon.tsx';
import type { TrashPB } from '~proto/folder_pb.ts';
import { askAndDelete, askAndDeleteAll, askAndRestore, askAndRestoreAll } from '../trash_actions.ts';
import { useTrash } from '../use_trash.tsx';
import css from './trash_page.module.css';
import { TrashPageHeader } from './trash_page_header.tsx';

/** The trash as a table that also says when each page was made and thrown away. */
export function TrashPage() {
  // While `whenEmpty` is set `objects` is empty, so the placeholder never shares the table with
  // rows.
  const { objects, whenEmpty } = useTrash();
  return (
    <main className={css.page}>
      <NuvexAppBar titleText={t('trash.text')} title="" showDivider={false} />
      <div className={css.content}>
        <div className={css.titleBar}>
          <StyledText as="h1" fontSize={16} fontWeight={600} color="var(--text-strong)">
            {t('trash.text')}
          </StyledText>
          <div className={css.buttons}>
            <ForAll
              icon="16x/restore"
              label={t('trash.restoreAll')}
              onTap={() => void askAndRestoreAll(t('trash.confirmRestoreAll.title'))}
            />
            <ForAll icon="16x/delete" label={t('trash.deleteAll')} onTap={() => void askAndDeleteAll()} />
          </div>
        </div>
        <div className={css.scroller}>
          <table className={css.table}>
            <TrashPageHeader />
            <tbody>
              {objects.map((item) => (
                <TrashRow key={item.id} item={item} />
              ))}
            </tbody>
          </table>
          {whenEmpty}
        </div>
      </div>
    </main>
  );
}

/**
 * Shared by both kinds of button: `ForAll` writes the label out beside the icon, `ForOne` shows
 * the icon alone and gives the label as its tooltip.
 */
interface ActionProps {
  icon: IconName;
  label: string;
  onTap: () => void;
}

const ForAll = ({ icon, label, onTap }: ActionProps) => (
  <RowButton
    leftIcon={<SvgIcon icon={icon} size={16} color="var(--icon-2)" />}
    margin="8px 10px"
    useIntrinsicWidth
    onTap={onTap}
  >
    <StyledText fontWeight={500} color="var(--text-strong)">
      {label}
    </StyledText>
  </RowButton>
);

/**
 * The cells follow the order of `TrashPageHeader`: name, time of the last change, time of
 * creation, buttons. A column moved here has to be moved there too. The name is a `th` with the
 * scope of its row, so that assistive technology can announce it with the other cells.
 */
const TrashRow = ({ item }: { item: TrashPB }) => (
  <tr className={css.row}>
    <th scope="row" className={css.name}>
      <StyledText fontWeight={500} lineHeight={20} overflow="ellipsis" color={nameColor(item)}>
        <NameInLine view={item} />
      </StyledText>
    </th>
    <td>
      <Moment seconds={item.modifiedTime} />
    </td>
    <td>
      <Moment seconds={item.createTime} />
    </td>
    <td>
      <div className={css.actions}>
        <ForOne icon="16x/restore" label={t('trash.restore')} onTap={() => void askAndRestore(item)} />
        <ForOne icon="16x/delete" label={t('trash.delete')} onTap={() => void askAndDelete(item)} />
      </div>
    </td>
  </tr>
);

/** Nothing for a number from a core that no calendar reaches. */
function Moment({ seconds }: { seconds: bigint }) {
  // Read through `useStore`, so the times are written anew when the person changes the formats.
  // Being a hook, it has to stay ahead of the check that may return nothing.
  const formats = useStore(services.get(appearanceSettingsKey));
  const moment = dateOfSeconds(seconds);
  // A `Date` reaches 8.64e15 milliseconds from 1970, which is 8.64e12 seconds. A value such as 1n
  // << 62n, about 4.6e18 seconds, lies far beyond and gives an invalid date, whose `getTime()` is
  // NaN. The cell then stays empty, and the formatter never gets such a date.
  return Number.isNaN(moment.getTime()) ? null : formatDateWithTime(moment, true, formats);
}

const ForOne = ({ icon, label, onTap }: ActionProps) => (
  <HoverIconButton
    icon={<SvgIcon icon={icon} size={18} />}
    tooltipText={label}
    width={32}
    iconPadding={5}
    radius={8}
    onPressed={onTap}
  />
);
