/*
 * Shows a checklist as its progress. A cell without data and one without tasks both draw nothing,
 * so no bar stands at 0% where there is nothing to do.
 */
import { FieldType } from '~proto/field_pb.ts';
import { useShownCell } from '../../core/use_database.ts';
import type { CellValueProps } from '../cell_kind.ts';
import { ChecklistProgressBar } from './checklist_progress_bar.tsx';

export function ChecklistValue(props: CellValueProps) {
  const data = useShownCell(props, FieldType.Checklist);
  if (!data?.options.length) return;
  const { options, selectedOptions, percentage } = data;
  return (
    <ChecklistProgressBar
      taskCount={options.length}
      doneCount={selectedOptions.length}
      percent={percentage}
    />
  );
}
