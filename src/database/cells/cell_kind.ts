import type { ComponentType, Ref } from 'react';
import type { IconName } from '~/ui_kit/icons/svg_icon.tsx';
import type { DatabaseController } from '../core/database_controller.ts';
import type { FieldInfo } from '../core/fields/field_info.ts';
import type { RowInfo } from '../core/rows/row_info.ts';

/** Where a cell stands that can be edited. */
export type EditableCellStyle = 'desktopGrid' | 'desktopRowDetail' | 'mobileGrid' | 'mobileRowDetail';

/** What the place around a cell can ask of it. */
export interface CellHandle {
  /**
   * What a tap or Enter on the cell does: a text begins to be edited, a tick changes. Call it inside the
   * event's handler, or a phone shows no keyboard.
   */
  requestFocus(): void;
}

export interface EditableCellProps {
  readonly database: DatabaseController;
  readonly field: FieldInfo;
  readonly row: RowInfo;
  readonly style: EditableCellStyle;
  readonly ref?: Ref<CellHandle>;
}

/** How the cells of a type of field look and are edited. */
export interface CellKind {
  readonly icon: IconName;
  readonly Editable: ComponentType<EditableCellProps>;
}
