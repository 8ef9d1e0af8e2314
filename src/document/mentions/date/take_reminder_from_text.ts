import { joinDocument } from '../../session/document_session.ts';
import { mentionsIn } from '../mentions_in.ts';
import { changeDateMention } from './change_date_mention.ts';

/** Has the date that names this reminder remind no more, whether or not its document is open. */
export async function takeReminderFromText(documentId: string, reminderId: string): Promise<void> {
  const { opening, leave } = joinDocument(documentId);
  const opened = await opening;
  if (opened.kind === 'success') {
    const { editorState } = opened.value;
    for (const { node, offset, mention } of mentionsIn(editorState.document.root)) {
      if (mention.type === 'date' && mention.reminderId === reminderId) {
        changeDateMention(editorState, node, offset, () => ({ reminderOption: 'none' }));
      }
    }
  }
  // On a full device the text may have to wait until it is stored. The reminder goes all the same.
  void leave();
}
