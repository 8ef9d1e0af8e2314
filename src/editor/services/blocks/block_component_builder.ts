import type { CSSProperties, ReactNode } from 'react';
import type { Node } from '~/editor/core/node.ts';
import type { TextDirection } from './text_direction.ts';

/** How a block of text looks. Each entry is asked for the very node that is drawn. */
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

export interface BlockComponentContext {
  readonly node: Node;
}

/** Draws a block. What else is true of it stands in its `BlockType`. */
export type BlockComponentBuilder = (context: BlockComponentContext) => ReactNode;

/** What draws each type of block. */
export type BlockComponentBuilders = Readonly<Record<string, BlockComponentBuilder>>;
