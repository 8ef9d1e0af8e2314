import { onDay } from '~/base/calendar_day.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { Transaction } from '~/editor/core/transaction.ts';
import type { DateMention } from '~/notifications/date_mention.ts';
import { fittingReminderOption } from '~/notifications/reminder_option.ts';
import { mentionAttributes } from '../mention.ts';
import { mentionsIn } from '../mentions_in.ts';

/** The date at this place of a text; undefined when it has gone. */
export function dateMentionAt(node: Node, offset: number): DateMention | undefined {
  const { mention } = mentionsIn(node).find((place) => place.node === node && place.offset === offset) ?? {};
  return mention?.type === 'date' ? mention : undefined;
}

/** Changes the date at this place of the text. Its reminder follows by itself. */
export function changeDateMention(
  state: EditorState,
  node: Node,
  offset: number,
  change: (mention: DateMention) => Partial<DateMention>,
): void {
  const before = dateMentionAt(node, offset);
  if (!before) return;
  const changed = { ...before, ...change(before) };
  // The date is selected only while its sheet is open. After an undo or redo the next letter would replace it.
  const behind = caretAt(node.path, offset + 1);
  const transaction = new Transaction(state.document, behind);
  const attributes = mentionAttributes({
    type: 'date',
    ...changed,
    // Also the time that it doesn't show: its reminder may count from that.
    date: before.includeTime || changed.includeTime ? changed.date : onDay(before.date, changed.date),
    // One that counted from a time needs another, and the other way round.
    reminderOption:
      changed.includeTime === before.includeTime
        ? changed.reminderOption
        : fittingReminderOption(changed.reminderOption, changed.includeTime),
  });
  transaction.formatText(node, offset, 1, attributes);
  state.apply(transaction, { updateSelection: false });
  state.undoManager.record([], null, behind);
}
