import { useCallback } from 'react';
import type { Node } from '~/editor/core/node.ts';
import { useEditorView } from '../editor_context.ts';
import type { TextDirection } from './text_direction.ts';

type Ref = (element: HTMLElement | null) => (() => void) | undefined;

/** For the element that holds a whole block, its children included. */
export function useBlockFrame(node: Node): Ref {
  const { drawnBlocks } = useEditorView();
  return useCallback(
    (element) => (element ? drawnBlocks.addFrame(node, element) : undefined),
    [drawnBlocks, node],
  );
}

/** For the element that holds nothing but the block's text. */
export const useBlockText = (node: Node, direction: TextDirection, blockDirection: TextDirection): Ref =>
  useContent(node, direction, blockDirection, true);

/** For the picture of a block without text: the caret stands before or behind it. */
export const useBlockBox = (node: Node, direction: TextDirection = 'ltr'): Ref =>
  useContent(node, direction, direction, false);

function useContent(
  node: Node,
  direction: TextDirection,
  blockDirection: TextDirection,
  isText: boolean,
): Ref {
  const { drawnBlocks } = useEditorView();
  return useCallback(
    (element) =>
      element ? drawnBlocks.addContent(node, { element, isText, direction, blockDirection }) : undefined,
    [drawnBlocks, node, direction, blockDirection, isText],
  );
}
