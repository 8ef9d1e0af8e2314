/*
 * Makes the builder for a block that is a mere horizontal line. The options are settled once, when
 * the builder is made, while padding and wrapper are asked anew with the node at each drawing.
 */
import type { ReactNode } from 'react';
import type { Node } from '~/editor/core/node.ts';
import {
  type BlockComponentBuilder,
  type BlockComponentConfiguration,
  standardConfiguration,
} from './block_component_builder.ts';
import css from './divider_block.module.css';
import { useBlockBox } from './use_drawn_block.ts';

interface DividerOptions {
  configuration?: Partial<BlockComponentConfiguration>;
  lineColor?: string;
  height?: number;
  /** Puts something around the block, such as its menu. */
  wrapper?: (node: Node, block: ReactNode) => ReactNode;
}

export function dividerBlockComponentBuilder({
  configuration,
  lineColor = '#9e9e9e',
  height = 10,
  wrapper = (_, block) => block,
}: DividerOptions = {}): BlockComponentBuilder {
  // Later entries win: the caller's padding replaces '8px 0'. Nothing else in the configuration
  // has an effect here.
  const { padding } = { ...standardConfiguration, padding: () => '8px 0', ...configuration };
  return {
    build: ({ node }) =>
      wrapper(
        node,
        <div style={{ padding: padding(node) }}>
          <Divider node={node} color={lineColor} height={height} />
        </div>,
      ),
    takesChildren: false,
    isSelectable: true,
  };
}

/**
 * A component of its own, since the hook needs one to run in. Its box excludes the padding: by
 * default 10 pixels of the 26 that the block takes up.
 */
const Divider = ({ node, color, height }: { node: Node; color: string; height: number }) => (
  <div ref={useBlockBox(node)} className={css.divider} style={{ blockSize: height }}>
    <hr className={css.line} style={{ background: color }} />
  </div>
);
