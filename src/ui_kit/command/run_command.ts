import type { Result } from '~/base/result.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { showMessage } from '../message_bar/messages.ts';
import { t } from '../translations/index.ts';

interface CommandOptions<Failure> {
  /** Puts back what the screen already showed as done. */
  readonly undo?: () => void;
  /** What to tell the person, where the failure's own words don't say it. */
  readonly describe?: (failure: Failure) => string;
}

/**
 * Waits for what was sent. When it fails, the person is told and the old state comes back, so that no
 * failure looks like a success. It also stands in the log, without what anybody wrote. The result is handed on.
 *
 *     this.emit({ ...before, name });
 *     await runCommand(send('UpdateView', { viewId, name }), { undo: () => this.emit(before) });
 */
export async function runCommand<Value, Failure extends { readonly msg: string }>(
  sent: Promise<Result<Value, Failure>>,
  { undo, describe }: CommandOptions<Failure> = {},
): Promise<Result<Value, Failure>> {
  const result = await sent;
  if (result.kind === 'failure') {
    logRefusal(result.failure);
    undo?.();
    showMessage(describe?.(result.failure) || result.failure.msg || t('message.failed'), { lines: 6 });
  }
  return result;
}
