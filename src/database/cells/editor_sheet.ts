import type { SheetOptions } from '~/ui_kit/sheet/open_sheet.tsx';

/** The frame of a sheet in which a cell is edited. */
export const editorSheet = (title: string): SheetOptions => ({
  title,
  withDragHandle: true,
  withHeader: true,
  withCloseButton: true,
  withoutEndSpace: true,
  backgroundColor: 'var(--raised)',
});
