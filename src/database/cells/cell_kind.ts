import type { ClipboardEventHandler, ComponentType, HTMLAttributes, Ref } from 'react';
import type { IconName } from '~/ui_kit/icons/svg_icon.tsx';
import type { DatabaseController } from '../core/database_controller.ts';
import type { FieldInfo } from '../core/fields/field_info.ts';
import type { RowInfo } from '../core/rows/row_info.ts';
import type { CellEditor } from './cell_editor.ts';

/** Where a cell stands that can be edited. */
export type EditableCellStyle =
  | 'desktopGrid'
  | 'desktopRowDetail'
  | 'mobileGrid'
  | 'mobileRowDetail'
  /** The row's name, as the title of its page. */
  | 'rowTitle';

export interface CellProps {
  readonly database: DatabaseController;
  readonly field: FieldInfo;
  readonly row: RowInfo;
}

/** A cell as the core knows it. Its row may not be in the view yet, or no more. */
export type StoredCell = Pick<CellProps, 'database' | 'field'> & { readonly row: Pick<RowInfo, 'rowId'> };

export interface CellValueProps extends CellProps {
  readonly style: EditableCellStyle | 'card';
}

export interface EditableCellProps extends CellProps {
  readonly style: EditableCellStyle;
  readonly ref?: Ref<CellHandle> | undefined;
}

/** How an editor beside its cell begins and ends, for those who go through the cells with keys. */
export interface KeyedEditing {
  /** What was typed on the cell, which the editor's field begins with. */
  readonly typed?: string;
  /** Closes the editor with a key that leads on to another cell. */
  readonly onLeft?: (to: 'next' | 'below') => void;
  /**
   * Puts in what was typed for the cell by somebody who has gone elsewhere before there was an editor. Tabs and line breaks
   * lead to the next cells.
   */
  readonly put?: (words: string) => void;
  /**
   * Gets what is pasted before anything was written in the editor, into its text or into the cell as a whole. Answers true
   * when it fills the cells with that: the editor then closes.
   */
  readonly onPaste?: (pasted: DataTransfer, into: 'text' | 'cell') => boolean;
  /** The same for a key, as Ctrl+Z. */
  readonly onPressed?: (event: KeyboardEvent) => boolean;
}

/** What the place around a cell can ask of it. */
export interface CellHandle {
  /**
   * What a tap or Enter on the cell does: a text begins to be edited, a tick changes. Call it inside the
   * event's handler, or a phone shows no keyboard.
   */
  requestFocus(keyed?: KeyedEditing): void;
}

/** How a text is written in its cell. */
export interface WrittenText {
  /** The text without the signs that only make it easy to read. */
  readonly plain?: (shown: string) => string;
  /** False for what makes no sense half typed: it is stored when the cell is left. */
  readonly savesInPauses?: boolean;
  readonly hasLines?: boolean;
  readonly inputMode?: HTMLAttributes<HTMLElement>['inputMode'];
  readonly onPaste?: ClipboardEventHandler<HTMLElement>;
}

/** Something that can be done with a cell besides what a tap does. */
export interface CellAction {
  readonly icon: IconName;
  readonly label: string;
  readonly onTap: () => void;
}

/** How the cells of a type of field look, and how they are edited. */
export interface CellKind {
  readonly icon: IconName;
  /** What the cell holds, drawn the same wherever it is only looked at. Draws nothing for an empty cell. */
  readonly Value: ComponentType<CellValueProps>;
  /** Takes the value's place where it can be edited. Without it a tap on the cell does nothing. */
  readonly Editable?: ComponentType<EditableCellProps>;
  /** For cells that are written in their place. A box takes words such as "yes", too, where there is a mouse. */
  readonly written?: WrittenText;
  /** A mouse changes it by its box, which is marked with `data-box`. A click beside that only selects the cell. */
  readonly hasBox?: boolean;
  /** Opens from the cell, where its place has no room for it. */
  readonly editor?: CellEditor;
  /** In a grid Enter does it, and whoever holds the cell is offered it before what can be done with the row. */
  readonly actionFor?: (cell: CellProps) => CellAction | undefined;
  /** Takes the value's place on a card. */
  readonly Card?: ComponentType<CellProps>;
}
