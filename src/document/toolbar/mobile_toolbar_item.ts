import type { ComponentType } from 'react';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { IconName } from '~/ui_kit/icons/svg_icon.tsx';
import type { MobileToolbarService } from './mobile_toolbar_service.ts';

export interface ToolbarMenuProps {
  readonly editorState: EditorState;
  readonly service: MobileToolbarService;
}

/** One button of the phone's toolbar. It either does something or opens a menu. */
export interface MobileToolbarItem {
  readonly icon: IconName;
  readonly iconSize?: number;
  readonly label: () => string;
  /** The letter that does the same together with Control, or with Command on a Mac. */
  readonly letter?: string;
  readonly onTap?: (state: EditorState) => void;
  /** Stands in the keyboard's place while it is open. */
  readonly menu?: ComponentType<ToolbarMenuProps>;
  readonly isSelected?: (state: EditorState) => boolean;
  readonly isEnabled?: (state: EditorState) => boolean;
}
