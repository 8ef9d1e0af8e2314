/*
 * Loads the document that belongs to a row and shows it as an embedded page, with a waiting sign
 * before the answer and a retry after a refusal. Whether the page is empty comes back through a
 * callback into local state, and an effect passes it on to the row's meta.
 */
import { useCallback, useEffect, useState } from 'react';
import { useLoading } from '~/base/react.ts';
import { send } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { LoadFailure } from '~/ui_kit/state_container/load_failure.tsx';
import { PageContent } from '~/workspace/pages/page_types.tsx';
import type { DatabaseController } from '../../core/database_controller.ts';
import type { RowInfo } from '../../core/rows/row_info.ts';
import { useRowInReminders } from './use_row_in_reminders.ts';

interface RowNotesProps {
  readonly database: DatabaseController;
  readonly row: RowInfo;
  readonly toolbarPlace: HTMLElement | null;
}

/** The row's own document. It is made when somebody first looks at it; the core makes it only once. */
export function RowNotes({ database, row, toolbarPlace }: RowNotesProps) {
  const { documentId, isDocumentEmpty } = row.rowMeta;
  const load = useCallback(() => send('CreateOrphanView', { viewId: documentId }), [documentId]);
  const [notes, loadAgain] = useLoading(load);
  const [isEmpty, setEmpty] = useState<boolean>();

  // Grids and boards mark the rows that have notes.
  const { viewId } = database;
  const { rowId } = row;
  useEffect(() => {
    // Undefined means that the page has reported nothing yet, so merely opening the notes writes
    // nothing. After a first letter, false differs from a meta of true and is sent; once the meta
    // says false too, the effect ends here.
    if (isEmpty === undefined || isEmpty === isDocumentEmpty) return;
    void send('UpdateRowMeta', { viewId, id: rowId, isDocumentEmpty: isEmpty }).then((answer) => {
      if (answer.kind === 'failure') logRefusal(answer.failure);
    });
  }, [viewId, rowId, isEmpty, isDocumentEmpty]);
  useRowInReminders(documentId, { viewId, rowId });

  if (!notes) return <Waiting />;
  if (notes.kind === 'failure') return <LoadFailure failure={notes.failure} onRetry={loadAgain} />;
  return <PageContent view={notes.value} isEmbedded toolbarPlace={toolbarPlace} onEmptyChanged={setEmpty} />;
}
