import { type CSSProperties, type ReactNode, useEffect, useLayoutEffect, useReducer, useState } from 'react';
import { attributeOf } from '~/editor/core/attributes.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { detectTextDirection } from '~/editor/core/letter_direction.ts';
import { deepestLevel, levelOf } from '~/editor/core/levels.ts';
import type { Node } from '~/editor/core/node.ts';
import { useEditorView } from '../editor_context.ts';
import type { BlockComponentConfiguration } from './block_component_builder.ts';
import { isFolded, isMultiline } from './block_rules.ts';
import { EditorRichText } from './editor_rich_text.tsx';
import { combineTextStyle } from './editor_style.ts';
import { groundOf } from './ground.ts';
import css from './text_block.module.css';
import { resolveTextDirection, type TextDirection } from './text_direction.ts';
import { watchBefore } from './watch_before.ts';

interface TextBlockProps {
  node: Node;
  configuration: BlockComponentConfiguration;
  /** Stands in front of the text. */
  marker?: ReactNode;
  /** Laid over the configuration's text style. */
  textStyle?: CSSProperties;
  /** Null while nothing is to be said in the empty block. */
  placeholder?: string | null;
  textId?: string;
}

/** A block of text as all kinds of them look: a marker, the text, and the blocks that it contains. */
export function TextBlock({
  node,
  configuration,
  marker,
  textStyle,
  placeholder = configuration.placeholderText(node),
  textId,
}: TextBlockProps) {
  const { state } = useEditorView();
  const direction = useTextDirection(node);
  const style = combineTextStyle(configuration.textStyle(node), textStyle);
  const align = attributeOf(node.attributes, 'align');
  const ground = groundOf(attributeOf(node.attributes, 'bgColor'));
  const { background, ...inks } = ground ?? {};
  const padding = configuration.padding(node);
  const hasChildren = node.childAt(0) !== null && !isFolded(state, node);
  const richText = (
    <EditorRichText
      node={node}
      direction={direction}
      id={textId}
      style={{ ...inks, ...style, padding, ...(isAlignment(align) && { textAlign: align }) }}
      placeholder={placeholder && <span style={configuration.placeholderTextStyle(node)}>{placeholder}</span>}
    />
  );
  // Most blocks are no more than this. Each element less is felt at every key.
  if (!marker && !ground && !hasChildren) return richText;
  return (
    <div className={marker ? `${css.block} ${css.marked}` : css.block} dir={direction}>
      {background && (
        <div
          className={hasChildren ? `${css.background} ${css.withChildren}` : css.background}
          style={{ background, padding: hasChildren ? 0 : padding, backgroundClip: 'content-box' }}
        />
      )}
      {marker && (
        <div className={css.marker} style={{ padding, ...(!hasChildren && inks) }}>
          {marker}
        </div>
      )}
      {richText}
      {hasChildren && <BlockIndentedChildren node={node} configuration={configuration} inks={inks} />}
    </div>
  );
}

const isAlignment = (value: unknown): value is 'left' | 'center' | 'right' =>
  value === 'left' || value === 'center' || value === 'right';

/** Which way the block's text runs. */
export function useTextDirection(node: Node): TextDirection {
  const { state, style, layoutDirection, drawnBlocks } = useEditorView();
  const direction = resolveTextDirection(node, {
    defaultDirection: style.defaultTextDirection ?? 'auto',
    layoutDirection,
    isCode: (other) => isMultiline(state, other),
    drawnDirection: (other) => drawnBlocks.contentOf(other)?.blockDirection ?? null,
  });
  useNeighbour(node, node.delta !== null && detectTextDirection(node.delta.toPlainText()) === null);
  return direction;
}

/** Draws a text without letters again whenever the block before it changes, since it takes over its direction. */
function useNeighbour(node: Node, saysNothing: boolean): void {
  const { drawnBlocks } = useEditorView();
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  useLayoutEffect(() => {
    if (!saysNothing) return;
    return watchBefore(node, (before) => drawnBlocks.watchContent(before, drawAgain), drawAgain);
  }, [node, saysNothing, drawnBlocks]);
}

/** The blocks inside another one. They stand in from the side where the first one's text begins. */
export function BlockIndentedChildren({
  node,
  configuration,
  inks,
}: {
  node: Node;
  configuration: BlockComponentConfiguration;
  inks?: CSSProperties;
}) {
  const { renderer, drawnBlocks, layoutDirection } = useEditorView();
  const [direction, setDirection] = useState(layoutDirection);
  const first = node.childAt(0);
  useLayoutEffect(() => {
    if (!first) return;
    const follow = () => setDirection(drawnBlocks.contentOf(first)?.blockDirection ?? layoutDirection);
    follow();
    return drawnBlocks.watchContent(first, follow);
  }, [first, drawnBlocks, layoutDirection]);
  // Where many lie in each other, the innermost still have room for their words.
  const indent = `min(${configuration.indentPadding(node, direction)}, max(0px, 100% - 160px))`;
  const level = levelOf(node);
  return (
    <div
      className={css.children}
      style={{ ...inks, ...(direction === 'rtl' ? { paddingRight: indent } : { paddingLeft: indent }) }}
    >
      {level < deepestLevel && renderer.buildAll(node.children)}
      {level === deepestLevel && <AllWithin node={node} />}
    </div>
  );
}

/** Blocks that lie too deep for any screen: all of them below each other. */
function AllWithin({ node }: { node: Node }) {
  const { state, renderer } = useEditorView();
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  // A block deep within tells of its children only those who listen to it.
  useEffect(() => state.transactionStream.subscribe(({ time }) => time === 'after' && drawAgain()), [state]);
  return renderer.buildAll([...shownWithin(state, node)]);
}

/** In reading order. What lies in a table is drawn there. */
function* shownWithin(state: EditorState, node: Node): Generator<Node> {
  if (isFolded(state, node) || state.blockTypes.named(node.type)?.grid) return;
  for (const child of node.children) {
    yield child;
    yield* shownWithin(state, child);
  }
}
