/*
 * Turns nodes with text into drawn blocks: paragraphs, quotes, list items, tasks and headings.
 * Each builder lays its options over the standard configuration once, when it is called, and gives
 * back a `build` that draws a node with `TextBlock` and a `validate` that tells whether the node
 * has the data for it. Paragraphs and tasks go through components of their own, whose hooks reach
 * the editor's state.
 */
import { type CSSProperties, useId, useSyncExternalStore } from 'react';
import { attributeOf } from '~/editor/core/attributes.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { pathEquals } from '~/editor/core/path.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { useEditorView } from '../editor_context.ts';
import {
  type BlockComponentBuilder,
  type BlockComponentConfiguration,
  standardConfiguration,
} from './block_component_builder.ts';
import { BulletedListIcon, NumberedListIcon, QuoteIcon, TodoListIcon } from './markers.tsx';
import { TextBlock } from './text_block.tsx';
import { toggleTodoChecked } from './toggle_todo_checked.ts';

/** What an app may say of a text block; the rest is as the editor has it. */
interface TextBlockOptions {
  configuration?: Partial<BlockComponentConfiguration>;
}

interface Drawn {
  node: Node;
  configuration: BlockComponentConfiguration;
}

/**
 * An empty text counts as a text: only a `delta` of null fails.
 */
const hasText = (node: Node) => node.delta !== null;

/**
 * What the app gives wins, as it is spread last, even over the placeholder. A key that it sets to
 * undefined still replaces the standard one.
 */
const configured = (
  placeholder: (node: Node) => string,
  own?: Partial<BlockComponentConfiguration>,
): BlockComponentConfiguration => ({ ...standardConfiguration, placeholderText: placeholder, ...own });

interface ParagraphOptions extends TextBlockOptions {
  /** Whether an empty paragraph shows its placeholder; by default while the caret is in it. */
  showPlaceholder?: (state: EditorState, node: Node) => boolean;
}

export function paragraphBlockComponentBuilder(options: ParagraphOptions = {}): BlockComponentBuilder {
  const configuration = configured(() => ' ', options.configuration);
  const showPlaceholder = options.showPlaceholder ?? holdsSelection;
  return {
    build: ({ node }) => <Paragraph {...{ node, configuration, showPlaceholder }} />,
    validate: hasText,
    takesChildren: true,
    isSelectable: true,
  };
}

function Paragraph({
  showPlaceholder,
  ...drawn
}: Drawn & { showPlaceholder: NonNullable<ParagraphOptions['showPlaceholder']> }) {
  const { state } = useEditorView();
  const isEmpty = drawn.node.delta?.length === 0;
  // Moving the caret reaches only empty paragraphs, as one with text subscribes to nothing. The
  // snapshot is a boolean, so an empty one is drawn again when the answer flips, not at each move.
  const isShown = useSyncExternalStore(
    isEmpty ? state.selectionNotifier.subscribe : neverChanges,
    () => isEmpty && showPlaceholder(state, drawn.node),
  );
  return <TextBlock {...drawn} placeholder={isShown ? undefined : null} />;
}

/**
 * Out here it stays the same function: one made in the component would have React subscribe anew
 * at each drawing.
 */
const neverChanges = () => () => {};

/**
 * Both ends must be in this block: a selection from [0] to [2] shows no placeholder in [0], though
 * it starts there.
 */
function holdsSelection({ selection }: EditorState, node: Node): boolean {
  if (!selection || !pathEquals(selection.start.path, selection.end.path)) return false;
  return pathEquals(selection.start.path, node.path);
}

export function quoteBlockComponentBuilder({ configuration }: TextBlockOptions = {}): BlockComponentBuilder {
  const full = configured(() => t('blockPlaceholders.quote'), configuration);
  return {
    build: ({ node }) => (
      <blockquote style={{ margin: 0 }}>
        <TextBlock node={node} configuration={full} marker={<QuoteIcon />} />
      </blockquote>
    ),
    validate: hasText,
    takesChildren: false,
    isSelectable: true,
  };
}

export function bulletedListBlockComponentBuilder({
  configuration,
}: TextBlockOptions = {}): BlockComponentBuilder {
  // The marker below asks this configuration for its style, so an app's own `textStyle` reaches
  // the bullet as well.
  const full = configured(() => t('blockPlaceholders.bulletList'), configuration);
  return {
    build: ({ node }) => (
      <TextBlock
        node={node}
        configuration={full}
        marker={<BulletedListIcon node={node} textStyle={full.textStyle(node)} />}
      />
    ),
    validate: hasText,
    takesChildren: true,
    isSelectable: true,
  };
}

export function numberedListBlockComponentBuilder({
  configuration,
}: TextBlockOptions = {}): BlockComponentBuilder {
  const full = configured(() => t('blockPlaceholders.numberList'), configuration);
  return {
    build: ({ node }) => (
      <TextBlock
        node={node}
        configuration={full}
        marker={<NumberedListIcon node={node} textStyle={full.textStyle(node)} />}
      />
    ),
    validate: hasText,
    takesChildren: true,
    isSelectable: true,
  };
}

/** Done things recede. */
const doneStyle: CSSProperties = {
  color: 'light-dark(#bdbdbd, rgb(189 189 189 / 55%))',
  textDecorationLine: 'line-through',
};

export function todoListBlockComponentBuilder({
  configuration,
}: TextBlockOptions = {}): BlockComponentBuilder {
  const full = configured(() => t('blockPlaceholders.todoList'), configuration);
  return {
    build: ({ node }) => <Todo node={node} configuration={full} />,
    // A missing tick or the string 'true' isn't enough; the stored value has to be a boolean.
    validate: (node) => hasText(node) && typeof attributeOf(node.attributes, 'checked') === 'boolean',
    takesChildren: true,
    isSelectable: true,
  };
}

function Todo({ node, configuration }: Drawn) {
  const { state } = useEditorView();
  // Ties the box to the words that name it: the same id goes to the text and to `labelledBy`.
  const textId = useId();
  const checked = attributeOf(node.attributes, 'checked') === true;
  return (
    <TextBlock
      node={node}
      configuration={configuration}
      textStyle={checked ? doneStyle : undefined}
      textId={textId}
      marker={
        <TodoListIcon
          checked={checked}
          labelledBy={textId}
          onToggle={({ shiftKey }) => toggleTodoChecked(state, node, { withChildren: shiftKey })}
        />
      }
    />
  );
}

interface HeadingOptions extends TextBlockOptions {
  /** The look of a level; the editor's own where it answers with nothing. */
  textStyleByLevel?: (level: number) => CSSProperties | null;
}

export function headingBlockComponentBuilder(options: HeadingOptions = {}): BlockComponentBuilder {
  const configuration = configured(
    (node) => t('blockPlaceholders.heading', { level: levelOf(node) }),
    options.configuration,
  );
  return {
    build: ({ node }) => {
      const level = levelOf(node);
      // An app's style takes the place of the editor's and isn't merged with it: one with a colour
      // alone brings neither size nor weight.
      const textStyle = options.textStyleByLevel?.(level) ?? headingStyle(level);
      return (
        // biome-ignore lint/a11y/useSemanticElements: a document may have more levels than HTML
        <div role="heading" aria-level={level}>
          <TextBlock node={node} configuration={configuration} textStyle={textStyle} />
        </div>
      );
    },
    // `Number.isInteger` converts nothing, so a level of '2' fails here although `levelOf` would
    // read it as 2. Whole numbers without a size of their own pass, such as 0 or 7.
    validate: (node) =>
      hasText(node) && !node.childAt(0) && Number.isInteger(attributeOf(node.attributes, 'level')),
    takesChildren: false,
    isSelectable: true,
  };
}

const levelOf = (node: Node) => Number(attributeOf(node.attributes, 'level') ?? 1);

const headingSizes = [32, 28, 24];

function headingStyle(level: number): CSSProperties {
  // Level 1 is at index 0 and gives 32px with lines of 40px. Levels outside the list, such as 4 or
  // 0, find undefined there and get 18px with lines of 26px.
  const fontSize = headingSizes[level - 1] ?? 18;
  return { fontSize, lineHeight: `${fontSize + 8}px`, fontWeight: 700, color: 'var(--text-strong)' };
}
