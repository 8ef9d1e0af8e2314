import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { selectionIn } from '~/editor/core/selection.ts';
import { useNode } from '~/editor/services/blocks/use_node.ts';
import { MobileDatePicker } from '~/notifications/date_picker/mobile_date_picker.tsx';
import { appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { formatDateWithTime } from '~/settings/format_date.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { UserTimeFormatPB } from '~proto/settings_pb.ts';
import { TimeFormatPB } from '~proto/type_option_pb.ts';
import { openTextSheet } from '../../toolbar/open_text_sheet.tsx';
import { changeDateMention, dateMentionAt } from './change_date_mention.ts';

/** Lets people change a date in the text, and have themselves reminded of it. Each choice holds at once. */
export const openDateSheet = (state: EditorState, node: Node, offset: number): Promise<void> =>
  openTextSheet(state, () => <DateEditor state={state} node={node} offset={offset} />, {
    selection: selectionIn(node.path, offset, offset + 1),
    title: t('editor.date'),
    withHeader: true,
    withCloseButton: true,
    draggable: true,
    startFraction: 0.7,
    minFraction: 0.4,
    maxFraction: 1,
  });

function DateEditor({ state, node, offset }: { state: EditorState; node: Node; offset: number }) {
  useNode(node);
  const formats = useStore(services.get(appearanceSettingsKey));
  const mention = dateMentionAt(node, offset);
  if (!mention) return null;
  const { date, includeTime, reminderOption } = mention;
  const day = formatDateWithTime(date, false, formats);
  const time = formatDateWithTime(date, true, formats).slice(day.length + 1);
  return (
    <MobileDatePicker
      date={{ start: date, includeTime, isRange: false }}
      texts={{ date: day, time }}
      timeFormat={
        formats.timeFormat === UserTimeFormatPB.TwelveHour
          ? TimeFormatPB.TwelveHour
          : TimeFormatPB.TwentyFourHour
      }
      onChanged={(change) =>
        changeDateMention(state, node, offset, (before) => {
          const chosen = { start: before.date, includeTime: before.includeTime, isRange: false };
          const { start = before.date, includeTime = before.includeTime } = change(chosen);
          return { date: start, includeTime };
        })
      }
      reminderOption={reminderOption}
      onReminderSelected={(option) =>
        changeDateMention(state, node, offset, () => ({ reminderOption: option }))
      }
    />
  );
}
