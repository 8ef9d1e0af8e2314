import type { ReactElement } from 'react';
import type { BlockTypes } from '~/editor/core/block_types.ts';
import { EditorLog } from '~/editor/core/editor_log.ts';
import type { Node } from '~/editor/core/node.ts';
import type { BlockComponentBuilder, BlockComponentBuilders } from './block_component_builder.ts';
import { listItemId, NodeView } from './node_view.tsx';

/** Under this type an app registers what it shows for blocks that nobody else can draw. */
export const errorBlockComponentBuilderKey = 'errorBlockComponentBuilderKey';

/** Which builder draws which type of block. It stays as it was made. */
export class BlockComponentRenderer {
  readonly #types: BlockTypes;
  readonly #builders: ReadonlyMap<string, BlockComponentBuilder>;

  constructor(types: BlockTypes, builders: BlockComponentBuilders) {
    for (const type of Object.keys(builders)) {
      EditorLog.info('editor', `register block component builder for type(${type})`);
    }
    this.#types = types;
    this.#builders = new Map(Object.entries(builders));
  }

  /** The builder that draws this very node; null when not even the app has one for unknown blocks. */
  builderOf(node: Node): BlockComponentBuilder | null {
    const builder = this.#types.of(node) && this.#builders.get(node.type);
    return builder ?? this.#builders.get(errorBlockComponentBuilderKey) ?? null;
  }

  build(node: Node): ReactElement {
    return <NodeView key={node.id} node={node} renderer={this} />;
  }

  /**
   * Blocks that stand below each other. The items of a list are drawn each by itself; what owns them is there for
   * screen readers alone.
   */
  buildAll(nodes: readonly Node[]): ReactElement[] {
    return nodes.flatMap((node, index) => {
      const isFirst = this.isListItem(node) && nodes[index - 1]?.type !== node.type;
      if (!isFirst) return this.build(node);
      let end = index + 1;
      while (nodes[end]?.type === node.type) end++;
      const items = nodes.slice(index, end).map(listItemId);
      // biome-ignore lint/a11y/useSemanticElements: an empty <ul> is no list to some browsers
      return [<span key={`${node.id} list`} role="list" aria-owns={items.join(' ')} />, this.build(node)];
    });
  }

  isListItem(node: Node): boolean {
    return this.#types.named(node.type)?.isListItem === true;
  }
}
