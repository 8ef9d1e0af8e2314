import { equals } from '~/base/equals.ts';
import { services } from '~/base/services.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { inStepWith, makeReminder, optionOf, withOption } from '~/notifications/reminder.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import type { ReminderPB } from '~proto/reminder_pb.ts';
import { type RemindedDate, type RemindedStep, remindedDatesIn, remindedStep } from './reminded_dates.ts';

/** Has the reminders of an open document follow the dates in its text, also when an undo brings one back. */
export function keepReminders(documentId: string, state: EditorState): void {
  const follow = async (steps: readonly RemindedStep[]) => {
    const edited = editedReminders(steps);
    const kept = await services.get(remindersKey).keepForDocument(documentId, (known) =>
      remindedDatesIn([state.document.root]).flatMap((date) => {
        const reminder = known.find(({ id }) => id === date.mention.reminderId);
        if (!reminder) return makeReminderOf(date, documentId, edited);
        // Another program may have copied the text with all that is in it.
        return reminder.objectId === documentId ? reminderOf(date, reminder) : [];
      }),
    );
    if (kept.kind === 'failure') logRefusal(kept.failure);
  };
  state.transactionStream.subscribe(({ time, applied }) => {
    if (time !== 'after') return;
    const steps = applied.map(remindedStep);
    if (steps.some(changesReminders)) void follow(steps);
  });
  if (remindedDatesIn([state.document.root]).length > 0) void follow([]);
}

const mentionsOf = (dates: readonly RemindedDate[]) => dates.map(({ mention }) => mention);

/** Not so for what is typed beside a date. */
const changesReminders = ({ before, after }: RemindedStep): boolean =>
  !equals(mentionsOf(before), mentionsOf(after));

/** The reminders of dates that an edit has changed or brought into the text. One that was only moved isn't among them. */
function editedReminders(steps: readonly RemindedStep[]): ReadonlySet<string | undefined> {
  const old = steps.flatMap(({ before }) => mentionsOf(before));
  const edited = steps
    .flatMap(({ after }) => mentionsOf(after))
    .filter((mention) => !old.some((each) => equals(each, mention)));
  return new Set(edited.map(({ reminderId }) => reminderId));
}

const momentOf = ({ mention: { date, includeTime } }: RemindedDate) => ({ moment: date, includeTime });
const metaOf = ({ node, mention }: RemindedDate) => ({
  include_time: String(mention.includeTime),
  block_id: node.id,
});

/** None for a date without an id, nor for one whose reminder has come: that may have been deleted since. */
function makeReminderOf(
  date: RemindedDate,
  documentId: string,
  edited: ReadonlySet<string | undefined>,
): ReminderPB | [] {
  const { reminderId, reminderOption } = date.mention;
  if (!reminderId) return [];
  const reminder = makeReminder(reminderId, documentId, metaOf(date));
  const made = withOption(reminder, momentOf(date), reminderOption, new Date());
  return made.isAck && !edited.has(reminderId) ? [] : made;
}

/** The reminder as its date wants it, the same object when that is how it is. */
function reminderOf(date: RemindedDate, reminder: ReminderPB): ReminderPB {
  const { reminderOption: option } = date.mention;
  const isSameOption = option === 'custom' || optionOf(reminder) === option;
  const inStep = isSameOption
    ? inStepWith(momentOf(date), reminder, new Date())
    : withOption(reminder, momentOf(date), option, new Date());
  const meta = { ...inStep.meta, ...metaOf(date) };
  return equals(meta, inStep.meta) ? inStep : { ...inStep, meta };
}
