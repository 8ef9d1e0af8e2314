/*
 * Hands one editor's state, styles, geometry and services to the React elements drawn inside it. A
 * provider of `EditorContext` higher in the tree supplies the view, `useEditorView` reads it and
 * rules out null, and `useEditorState` narrows it to the document's state.
 */
import { createContext, useContext } from 'react';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { BlockComponentRenderer } from './blocks/block_component_renderer.tsx';
import type { DrawnBlocks } from './blocks/drawn_blocks.ts';
import type { EditorStyle } from './blocks/editor_style.ts';
import type { TextDirection } from './blocks/text_direction.ts';
import type { ScreenGeometry } from './geometry/screen_geometry.ts';
import type { ScrollService } from './scroll/scroll_service.ts';
import type { SelectionService } from './selection/selection_service.ts';

/** What the elements of one editor share. */
export interface EditorView {
  readonly state: EditorState;
  readonly renderer: BlockComponentRenderer;
  readonly style: EditorStyle;
  readonly editable: boolean;
  /** The direction of the app around the text. */
  readonly layoutDirection: TextDirection;
  readonly drawnBlocks: DrawnBlocks;
  readonly geometry: ScreenGeometry;
  readonly selection: SelectionService;
  readonly scroll: ScrollService;
}

/**
 * Null stands for "no editor around", so an element without a provider is told apart from one with
 * a view.
 */
export const EditorContext = createContext<EditorView | null>(null);

export function useEditorView(): EditorView {
  const view = useContext(EditorContext);
  if (!view) throw new Error('This element stands outside of an editor.');
  return view;
}

/** The document that the surrounding editor shows. */
export const useEditorState = (): EditorState => useEditorView().state;
