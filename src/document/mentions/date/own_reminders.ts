import { attributeOf } from '~/editor/core/attributes.ts';
import type { AppliedOperation } from '~/editor/core/operation.ts';
import type { Transaction } from '~/editor/core/transaction.ts';
import { newReminderId } from '~/notifications/reminder.ts';
import { mentionAttributes } from '../mention.ts';
import { remindedDatesInText, remindedStep } from './reminded_dates.ts';

/**
 * Two dates can't share a reminder. So one that an edit has brought into the text gets its own, such as a copy; one
 * that was only moved keeps it.
 */
export function giveOwnReminders(edit: Transaction, applied: readonly AppliedOperation[]): void {
  const steps = applied.map(remindedStep);
  const touched = new Set(steps.flatMap(({ after }) => after.map(({ node }) => node)));
  const moved = new Set(steps.flatMap(({ before }) => before.map(({ mention }) => mention.reminderId)));
  for (const node of touched) {
    for (const { offset, mention } of remindedDatesInText(node, attributeOf(node.attributes, 'delta'))) {
      const { reminderId } = mention;
      if (reminderId !== undefined && moved.delete(reminderId)) continue;
      edit.formatText(node, offset, 1, mentionAttributes({ ...mention, reminderId: newReminderId() }));
    }
  }
}
