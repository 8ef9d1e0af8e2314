import { logRefusal } from '~/bridge/log_refusal.ts';
import { type MessageOptions, showMessage } from '~/ui_kit/message_bar/messages.ts';
import { ErrorCode, type NuvexError } from '~proto/envelope_pb.ts';
import { handleOpenWorkspaceError } from '../workspace_error/handle_open_workspace_error.tsx';

/**
 * Says on the screen that is open why nobody is signed in. Its own buttons are the way to try again: the sign-in
 * screen has them from its middle down.
 */
export function sayWhyNotSignedIn(failure: NuvexError, place: MessageOptions['place'] = 'top'): void {
  // This person is known, but their workspace can't be read. That has a page with ways out.
  if (failure.code === ErrorCode.WorkspaceDataNotSync)
    return void handleOpenWorkspaceError(failure, () => {});
  logRefusal(failure);
  showMessage(failure.msg, { lines: 6, duration: 10_000, place });
}
