import { type CSSProperties, useRef } from 'react';
import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import type { Node } from '~/editor/core/node.ts';
import { useEditorView } from '~/editor/services/editor_context.ts';
import type { DateMention as DateMentionData } from '~/notifications/date_mention.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import { appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { formatDateWithTime } from '~/settings/format_date.ts';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from '../mention.module.css';

interface DateMentionProps {
  mention: DateMentionData;
  node: Node;
  /** Where it stands in the node's text. */
  offset: number;
  style: CSSProperties | undefined;
}

/** A day in a line. A tap opens what it is changed in. */
export function DateMention({ mention, node, offset, style }: DateMentionProps) {
  const { state, editable } = useEditorView();
  const formats = useStore(services.get(appearanceSettingsKey));
  const { date, includeTime, reminderId } = mention;
  /** Set from the first tap on: what it opens takes a moment to come, and a second tap would open another one. */
  const isOpen = useRef(false);
  const content = (
    <>
      <span className={css.icon}>
        {reminderId ? (
          <SvgIcon icon="16x/clock_alarm" size="1.125em" label={t('grid.field.reminderOnDateTooltip')} />
        ) : (
          <SvgIcon icon="16x/date" size="1.125em" />
        )}
      </span>
      <bdi className={css.name}>{formatDateWithTime(date, includeTime, formats)}</bdi>
    </>
  );
  const hasRung = reminderId !== undefined && <Rung reminderId={reminderId} />;
  if (!editable) {
    return (
      <span className={css.mention} style={style}>
        {hasRung}
        {content}
      </span>
    );
  }
  const open = async () => {
    if (isOpen.current) return;
    isOpen.current = true;
    try {
      const { openDate } = await import('./date_sheet.tsx');
      await openDate({ state, node, offset });
    } finally {
      isOpen.current = false;
    }
  };
  return (
    <button
      type="button"
      className={css.mention}
      style={style}
      aria-haspopup="dialog"
      onClick={() => void open()}
    >
      {hasRung}
      {content}
    </button>
  );
}

/** Colours the date around it as soon as its reminder has come. */
function Rung({ reminderId }: { reminderId: string }) {
  const hasRung = useStore(services.get(remindersKey), ({ reminders }) =>
    reminders.some(({ id, isAck }) => id === reminderId && isAck),
  );
  return hasRung && <span hidden data-rung />;
}
