import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { chooseTyped } from '~/notifications/date_picker/chosen_date.ts';
import { DesktopDatePicker } from '~/notifications/date_picker/wide/desktop_date_picker.tsx';
import { readInWords } from '~/notifications/date_picker/wide/typed_day.ts';
import { appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { DateFormatPB } from '~proto/type_option_pb.ts';
import { openTextPopover } from '../../../toolbar/wide/open_text_popover.ts';
import { type DatePlace, selectionOf, useMentionedDate } from '../date_sheet.tsx';

/** The date of a text in a popover beside it, as tables have it. */
export const openDateMenu = (place: DatePlace): Promise<void> =>
  openTextPopover(place.state, {
    selection: selectionOf(place),
    label: t('editor.date'),
    // Its start stays where it is when the date becomes longer.
    direction: 'bottomWithLeftAligned',
    offset: { x: 0, y: 4 },
    surface: { inlineSize: 260, maxBlockSize: 620 },
    draw: () => <DateEditor {...place} />,
  });

function DateEditor(place: DatePlace) {
  const date = useMentionedDate(place);
  const { dateFormat } = useStore(services.get(appearanceSettingsKey));
  const readWords = async (words: string) => {
    const typed = await readInWords(words);
    if (typed) date?.onChanged((before) => chooseTyped(before, 'start', typed));
    return typed !== undefined;
  };
  return (
    date && (
      <DesktopDatePicker
        {...date}
        // The formats of the settings have the same numbers as those of fields.
        dateFormat={dateFormat as number as DateFormatPB}
        onWords={(_, words) => readWords(words)}
      />
    )
  );
}
