import type { CSSProperties, ReactNode } from 'react';
import type { Node } from '~/editor/core/node.ts';
import type { TextDirection } from './text_direction.ts';

/** How the blocks of one type look. Each entry is asked for the very node that is drawn. */
export interface BlockComponentConfiguration {
  /** The room around the block's own content, without its children, as CSS padding. */
  readonly padding: (node: Node) => string;
  /** How far the children stand in, from the side where their text begins. */
  readonly indentPadding: (node: Node, direction: TextDirection) => string;
  readonly textStyle: (node: Node) => CSSProperties;
  /** Stands in an empty block. */
  readonly placeholderText: (node: Node) => string;
  readonly placeholderTextStyle: (node: Node) => CSSProperties;
}

export const standardConfiguration: BlockComponentConfiguration = {
  padding: () => '4px 0',
  indentPadding: () => '24px',
  textStyle: () => ({}),
  placeholderText: () => ' ',
  placeholderTextStyle: () => ({ color: 'var(--text-off)' }),
};

export interface BlockComponentContext {
  readonly node: Node;
  /** Only the page has these: what stands above its first and below its last block. */
  readonly header?: ReactNode;
  readonly footer?: ReactNode;
}

/** All that the editor knows of a type of block. */
export interface BlockComponentBuilder {
  readonly build: (context: BlockComponentContext) => ReactNode;
  /** Whether it can draw this very node; every one by default. */
  readonly validate?: (node: Node) => boolean;
  /**
   * Whether other blocks may be put beneath its own content. Where this is false, an edit lets them
   * follow the block instead.
   */
  readonly takesChildren: boolean;
  /** Whether the caret can stand in it. False for mere frames such as the page. */
  readonly isSelectable: boolean;
  /** Whether its text runs over several lines, as code does: pasted line breaks then stay in it. */
  readonly isMultiline?: boolean;
}
