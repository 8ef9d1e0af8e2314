import { ServiceKey } from '~/base/services.ts';
import type { EditorStyle } from './blocks/editor_style.ts';
import type { EditorGeometry } from './geometry/editor_geometry.ts';
import type { KeyboardService } from './input/keyboard_service.ts';
import type { ScrollService } from './scroll/scroll_service.ts';
import type { SelectionService } from './selection/selection_service.ts';

/**
 * What stands around an open document, for everybody who has its `EditorState`: commands, toolbars,
 * blocks. `state.services.get(EditorServiceKeys.geometry)` is null while no view shows the document.
 */
export const EditorServiceKeys = {
  style: new ServiceKey<EditorStyle>('the style'),
  geometry: new ServiceKey<EditorGeometry>('the geometry'),
  selectionService: new ServiceKey<SelectionService>('the selection'),
  scrollService: new ServiceKey<ScrollService>('the scrolling'),
  /** Absent in a document that is only read. */
  keyboardService: new ServiceKey<KeyboardService>('the keyboard'),
};
