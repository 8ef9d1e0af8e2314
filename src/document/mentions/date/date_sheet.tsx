import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { logError } from '~/bridge/log.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { selectionIn } from '~/editor/core/selection.ts';
import { useNode } from '~/editor/services/blocks/use_node.ts';
import { dateSheet, MobileDatePicker } from '~/notifications/date_picker/mobile_date_picker.tsx';
import type { DatePickerProps } from '~/notifications/date_picker/use_date_picking.ts';
import { appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { formatDateWithTime } from '~/settings/format_date.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { hasMouse } from '~/ui_kit/wide/is_wide.ts';
import { UserTimeFormatPB } from '~proto/settings_pb.ts';
import { TimeFormatPB } from '~proto/type_option_pb.ts';
import { openTextSheet } from '../../toolbar/open_text_sheet.tsx';
import { changeDateMention, dateMentionAt } from './change_date_mention.ts';

/** A date in a text, by its place. */
export interface DatePlace {
  readonly state: EditorState;
  readonly node: Node;
  readonly offset: number;
}

/**
 * Lets people change a date in the text, and have themselves reminded of it: beside it where there is a mouse. Each choice
 * holds at once.
 */
export async function openDate(place: DatePlace): Promise<void> {
  // When the menu can't be loaded, the sheet takes its place, which is there already.
  const beside = hasMouse() ? await import('./wide/date_menu.tsx').catch(logError) : undefined;
  await (beside ? beside.openDateMenu(place) : openDateSheet(place));
}

const openDateSheet = (place: DatePlace): Promise<void> =>
  openTextSheet(place.state, () => <DateEditor {...place} />, {
    selection: selectionOf(place),
    title: t('editor.date'),
    ...dateSheet,
  });

export const selectionOf = ({ node, offset }: DatePlace) => selectionIn(node.path, offset, offset + 1);

function DateEditor(place: DatePlace) {
  const date = useMentionedDate(place);
  return date && <MobileDatePicker {...date} />;
}

/** What a picker needs to change the date. Undefined when it has gone from the text. */
export function useMentionedDate({ state, node, offset }: DatePlace): DatePickerProps | undefined {
  useNode(node);
  const formats = useStore(services.get(appearanceSettingsKey));
  const mention = dateMentionAt(node, offset);
  if (!mention) return undefined;
  const { date, includeTime, reminderOption } = mention;
  const day = formatDateWithTime(date, false, formats);
  const time = formatDateWithTime(date, true, formats).slice(day.length + 1);
  return {
    date: { start: date, includeTime, isRange: false },
    texts: { date: day, time },
    timeFormat:
      formats.timeFormat === UserTimeFormatPB.TwelveHour
        ? TimeFormatPB.TwelveHour
        : TimeFormatPB.TwentyFourHour,
    onChanged: (change) =>
      changeDateMention(state, node, offset, (before) => {
        const chosen = { start: before.date, includeTime: before.includeTime, isRange: false };
        const { start = before.date, includeTime = before.includeTime } = change(chosen);
        return { date: start, includeTime };
      }),
    reminderOption,
    onReminderSelected: (option) =>
      changeDateMention(state, node, offset, () => ({ reminderOption: option })),
  };
}
