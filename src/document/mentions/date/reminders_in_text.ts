import { equals } from '~/base/equals.ts';
import { services } from '~/base/services.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { attributeOf } from '~/editor/core/attributes.ts';
import type { Document } from '~/editor/core/document.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { Node } from '~/editor/core/node.ts';
import type { AppliedOperation } from '~/editor/core/operation.ts';
import type { Transaction } from '~/editor/core/transaction.ts';
import type { DateMention } from '~/notifications/date_mention.ts';
import { inStepWith, makeReminder, newReminderId, optionOf, withOption } from '~/notifications/reminder.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import type { ReminderPB } from '~proto/reminder_pb.ts';
import { mentionAttributes, mentionKey } from '../mention.ts';
import { mentionsIn, type PlacedMention } from '../mentions_in.ts';

interface RemindedPlace extends PlacedMention {
  readonly mention: { readonly type: 'date' } & DateMention;
}

/** All dates in these blocks that remind, whether or not their reminder has an id yet. */
const remindedIn = (nodes: readonly Node[]): RemindedPlace[] => nodes.flatMap(mentionsIn).filter(reminds);

const reminds = (place: PlacedMention): place is RemindedPlace =>
  place.mention.type === 'date' && place.mention.reminderOption !== 'none';

/** The same in the text of a block, as it was or is. Most texts have no mention, and each key asks for this. */
function remindedInText(delta: unknown, node?: Node): RemindedPlace[] {
  if (!Array.isArray(delta) || !delta.some((operation) => operation?.attributes?.[mentionKey])) return [];
  const places = remindedIn([new Node({ type: '', attributes: { delta } })]);
  return node ? places.map((place) => ({ ...place, node })) : places;
}

function before(operation: AppliedOperation): RemindedPlace[] {
  if (operation.op === 'insert') return [];
  if (operation.op === 'delete') return remindedIn(operation.nodes);
  return remindedInText(operation.oldAttributes.delta, operation.node);
}

function after(operation: AppliedOperation): RemindedPlace[] {
  if (operation.op === 'delete') return [];
  if (operation.op === 'insert') return remindedIn(operation.nodes);
  return remindedInText(operation.attributes.delta, operation.node);
}

/** Not so for what is typed beside a date. */
const changesReminders = (operation: AppliedOperation): boolean => {
  const [old, present] = [before(operation), after(operation)];
  return !equals(
    old.map(({ mention }) => mention),
    present.map(({ mention }) => mention),
  );
};

/** The reminders of dates that an edit has changed or brought into the text. One that was only moved isn't among them. */
function editedReminders(applied: readonly AppliedOperation[]): ReadonlySet<string | undefined> {
  const old = applied.flatMap(before);
  const edited = applied
    .flatMap(after)
    .filter(({ mention }) => !old.some((place) => equals(place.mention, mention)));
  return new Set(edited.map(({ mention }) => mention.reminderId));
}

/**
 * Two dates can't share a reminder. So one that an edit has brought into the text gets its own, such as a copy; one
 * that was only moved keeps it.
 */
export function giveOwnReminders(edit: Transaction, applied: readonly AppliedOperation[]): void {
  const touched = new Set(applied.flatMap(after).map(({ node }) => node));
  if (touched.size === 0) return;
  const moved = new Set(applied.flatMap(before).map(({ mention }) => mention.reminderId));
  for (const node of touched) {
    for (const place of remindedInText(attributeOf(node.attributes, 'delta'), node)) {
      const { reminderId } = place.mention;
      if (reminderId === undefined || !moved.delete(reminderId)) nameReminder(edit, place);
    }
  }
}

const nameReminder = (edit: Transaction, { node, offset, mention }: RemindedPlace): void =>
  edit.formatText(node, offset, 1, mentionAttributes({ ...mention, reminderId: newReminderId() }));

/** Has the reminders of an open document follow the dates in its text, also when an undo brings one back. */
export function keepReminders(documentId: string, state: EditorState): void {
  const follow = async (applied: readonly AppliedOperation[]) => {
    const edited = editedReminders(applied);
    const reminders = services.get(remindersKey);
    const kept = await reminders.keepForDocument(documentId, (known) =>
      wantedReminders(documentId, state.document, known, edited),
    );
    if (kept.kind === 'failure') logRefusal(kept.failure);
  };
  state.transactionStream.subscribe(({ time, applied }) => {
    if (time === 'after' && applied.some(changesReminders)) void follow(applied);
  });
  if (remindedIn([state.document.root]).length > 0) void follow([]);
}

function wantedReminders(
  documentId: string,
  { root }: Document,
  known: readonly ReminderPB[],
  edited: ReadonlySet<string | undefined>,
): readonly ReminderPB[] {
  const now = new Date();
  return remindedIn([root]).flatMap(({ node, mention }) => {
    const { reminderId, reminderOption: option, date: moment, includeTime } = mention;
    if (!reminderId) return [];
    const date = { moment, includeTime };
    const meta = { include_time: String(includeTime), block_id: node.id };
    const reminder = known.find(({ id }) => id === reminderId);
    if (!reminder) {
      const made = withOption(makeReminder(reminderId, documentId, meta), date, option, now);
      // One that has come may have been deleted since.
      return made.isAck && !edited.has(reminderId) ? [] : made;
    }
    // Another program may have copied the text with all that is in it.
    if (reminder.objectId !== documentId) return [];
    const isSameOption = option === 'custom' || optionOf(reminder) === option;
    const inStep = isSameOption ? inStepWith(date, reminder, now) : withOption(reminder, date, option, now);
    const isSameMeta =
      inStep.meta.block_id === meta.block_id && inStep.meta.include_time === meta.include_time;
    return isSameMeta ? inStep : { ...inStep, meta: { ...inStep.meta, ...meta } };
  });
}
