import { useEffect, useMemo, useRef, useState } from 'react';
import { useStore } from '~/base/react.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { listen } from '~/bridge/notifications.ts';
import { usePlace } from '~/ui_kit/stack/use_page.ts';
import { ErrorCode, type NuvexError } from '~proto/envelope_pb.ts';
import type { RowMetaPB } from '~proto/row_pb.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import type { RowInfo } from '../../core/rows/row_info.ts';
import { rowOf } from '../../core/rows/row_list.ts';
import { rowBesides } from './row_besides.ts';

interface ShownRow {
  /** Undefined until it is known. */
  readonly row: RowInfo | undefined;
  readonly rows: readonly RowInfo[];
  /** Where the row stands among the others; -1 for one that the view doesn't list, as a filter may decide. */
  readonly index: number;
  /** Why it can't be shown. */
  readonly failure: NuvexError | undefined;
  readonly tryAgain: () => void;
  /** It was deleted while it was shown, and no other is left. */
  readonly isGone: boolean;
}

/**
 * The row that a page shows. It is known by its id: rows may come, go and move around it. When it is deleted
 * itself, `show` is called with the one that takes its place.
 */
export function useShownRow(
  database: DatabaseController,
  rowId: string,
  show: (rowId: string) => void,
): ShownRow {
  const rows = useStore(database, (state) => state.rows);
  const isOpen = useStore(database, ({ loadingState }) => loadingState.type === 'finish');
  const index = useMemo(() => rows.findIndex((row) => row.rowId === rowId), [rows, rowId]);
  const listed = rows[index];
  const last = useRef<{ readonly row: RowInfo; readonly rows: readonly RowInfo[] }>(undefined);
  if (listed) last.current = { row: listed, rows };

  const [unlisted, setUnlisted] = useState<{ rowId: string; answer: CoreResult<RowMetaPB> }>();
  const [attempt, setAttempt] = useState(1);
  const [isGone, setGone] = useState(false);
  // On its way out, the page keeps its look.
  const isLeaving = usePlace().phase === 'closing';
  const isMissing = isOpen && !listed && !isLeaving;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a further attempt asks again
  useEffect(() => {
    if (!isMissing) return;
    let isAwaited = true;
    void send('GetRowMeta', { viewId: database.viewId, rowId }).then((answer) => {
      if (!isAwaited) return;
      const before = last.current;
      const isDeleted = answer.kind === 'failure' && answer.failure.code === ErrorCode.RecordNotFound;
      if (!isDeleted || before?.row.rowId !== rowId) return setUnlisted({ rowId, answer });
      const next = rowBesides(rowId, before.rows, database.state.rows);
      if (next) show(next.rowId);
      else setGone(true);
    });
    const stop = listen(rowId, {
      DidUpdateRowMeta: (answer) => answer.kind === 'success' && setUnlisted({ rowId, answer }),
    });
    return () => {
      isAwaited = false;
      stop();
    };
  }, [isMissing, database, rowId, show, attempt]);

  const answer = unlisted?.rowId === rowId ? unlisted.answer : undefined;
  const read = useMemo(() => (answer?.kind === 'success' ? rowOf(answer.value) : undefined), [answer]);
  const known = last.current?.row;
  return {
    row: listed ?? read ?? (known?.rowId === rowId ? known : undefined),
    rows,
    index,
    failure: !listed && answer?.kind === 'failure' ? answer.failure : undefined,
    tryAgain: () => setAttempt(attempt + 1),
    isGone,
  };
}
