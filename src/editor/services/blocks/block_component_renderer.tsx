import type { ReactElement, ReactNode } from 'react';
import { EditorLog } from '~/editor/core/editor_log.ts';
import type { Node } from '~/editor/core/node.ts';
import type { BlockComponentBuilder } from './block_component_builder.ts';
import { NodeView } from './node_view.tsx';

/** Under this type an app registers what it shows for blocks that nobody else can draw. */
export const errorBlockComponentBuilderKey = 'errorBlockComponentBuilderKey';

/** Which builder draws which type of block. It stays as it was made. */
export class BlockComponentRenderer {
  readonly #builders: ReadonlyMap<string, BlockComponentBuilder>;

  constructor(builders: ReadonlyMap<string, BlockComponentBuilder>) {
    this.#builders = builders;
  }

  builderFor(type: string): BlockComponentBuilder | null {
    return this.#builders.get(type) ?? null;
  }

  /** The builder that draws this very node; null when not even the app has one for unknown blocks. */
  builderOf(node: Node): BlockComponentBuilder | null {
    const builder = this.builderFor(node.type);
    return builder && (builder.validate?.(node) ?? true)
      ? builder
      : this.builderFor(errorBlockComponentBuilderKey);
  }

  build(node: Node, outer: { header?: ReactNode; footer?: ReactNode } = {}): ReactElement {
    return <NodeView key={node.id} node={node} renderer={this} {...outer} />;
  }
}

export type BlockComponentBuilders = Readonly<Record<string, BlockComponentBuilder>>;

export function createBlockComponentRenderer(builders: BlockComponentBuilders): BlockComponentRenderer {
  for (const type of Object.keys(builders)) {
    EditorLog.info('editor', `register block component builder for type(${type})`);
    if (type === '') throw new RangeError('type should not be empty');
  }
  return new BlockComponentRenderer(new Map(Object.entries(builders)));
}
