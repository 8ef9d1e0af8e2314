/*
 * Draws the children of a page node, cut twice: blocks into sections, and sections into chapters.
 * Both levels are memoized by the identity of the arrays and section objects passed to them, so
 * these must be handed on uncopied. One PageDrawing lasts as long as the mounted body, and every
 * chapter and section reports to it. Heights guessed from the length of the text hold the place of
 * what is not laid out yet.
 */
import { memo, useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { Node } from '~/editor/core/node.ts';
import { useEditorView } from '../editor_context.ts';
import type { BlockComponentBuilder, BlockComponentContext } from './block_component_builder.ts';
import css from './drawn_section.module.css';
import { DrawnSection } from './drawn_section.tsx';
import { PageDrawing } from './page_drawing.ts';
import type { Section } from './page_sections.ts';
import { useSections } from './use_sections.ts';

/**
 * A long page is drawn in sections of blocks, and those in chapters. Off the screen the browser passes
 * over both, but for each one that it passes over it needs a little time at every key.
 */
const sectionSize = 25;
const chapterSize = 20;

type Blocks = Section<Node>;

/** The body of a page: all its blocks. */
export const pageBlockComponentBuilder: BlockComponentBuilder = (context) => <PageBody {...context} />;

function PageBody({ node }: BlockComponentContext) {
  const { drawnBlocks } = useEditorView();
  const [drawing] = useState(() => new PageDrawing());
  const sections = useSections(node.children, sectionSize);
  const chapters = useSections(sections, chapterSize);
  // Layout effects of children run first, so the chapters are already registered when the drawing
  // is added here.
  useLayoutEffect(() => drawnBlocks.addDrawing(node, drawing), [drawnBlocks, node, drawing]);
  // Stops the idle work, the observer and the print listener, which would otherwise outlive the
  // page.
  useEffect(() => () => drawing.close(), [drawing]);
  return (
    <>
      {chapters.map((chapter) => (
        <Chapter key={chapter.key} sections={chapter.items} drawing={drawing} />
      ))}
    </>
  );
}

interface ChapterProps {
  sections: readonly Blocks[];
  drawing: PageDrawing;
}

const Chapter = memo(function Chapter({ sections, drawing }: ChapterProps) {
  const height = sections.reduce((sum, section) => sum + guessedHeight(section), 0);
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => drawing.addChapter(place.current!), [drawing]);
  useLayoutEffect(() => drawing.watch(place.current!), [drawing]);
  return (
    <div ref={place} className={css.skippable} style={{ containIntrinsicBlockSize: `auto ${height}px` }}>
      {sections.map((section) => (
        <BlockSection key={section.key} section={section} drawing={drawing} />
      ))}
    </div>
  );
});

interface BlockSectionProps {
  section: Blocks;
  drawing: PageDrawing;
}

const BlockSection = memo(function BlockSection({ section, drawing }: BlockSectionProps) {
  const { renderer, style } = useEditorView();
  const { items: nodes, atOnce } = section;
  return (
    <DrawnSection
      drawing={drawing}
      blocks={nodes}
      atOnce={atOnce}
      guessedHeight={guessedHeight(section)}
      style={{ padding: style.padding }}
      draw={() => renderer.buildAll(nodes)}
    />
  );
});

/**
 * Keyed by the section object: a replaced section is guessed anew, one that stays keeps its first
 * guess.
 */
const guesses = new WeakMap<Blocks, number>();

function guessedHeight(section: Blocks): number {
  let height = guesses.get(section);
  if (height === undefined) {
    height = section.items.reduce((sum, node) => sum + guessedBlockHeight(node), 0);
    guesses.set(section, height);
  }
  return height;
}

const guessedBlockHeight = (node: Node): number => {
  // A text of length 100 counts as 3 lines and gives 82 pixels; an empty child adds 34, which
  // makes 116. A block without a delta counts as one line.
  const lines = 1 + Math.floor((node.delta?.length ?? 0) / 40);
  return node.children.reduce((sum, child) => sum + guessedBlockHeight(child), 24 * lines + 10);
};
