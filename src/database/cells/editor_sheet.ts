import type { SheetOptions } from '~/ui_kit/sheet/open_sheet.tsx';
import type { CellProps } from './cell_kind.ts';

/** The frame of a sheet in which a cell is edited. */
export const editorSheet = (title: string, { field }: Pick<CellProps, 'field'>): SheetOptions => ({
  title,
  label: `${field.field.name}: ${title}`,
  withDragHandle: true,
  withHeader: true,
  withCloseButton: true,
  withoutEndSpace: true,
  backgroundColor: 'var(--raised)',
});
