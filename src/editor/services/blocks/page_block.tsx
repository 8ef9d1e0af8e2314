import { memo, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { Node } from '~/editor/core/node.ts';
import { useEditorView } from '../editor_context.ts';
import type { BlockComponentBuilder } from './block_component_builder.ts';
import css from './page_block.module.css';
import { divideIntoSections, type PageSection } from './page_sections.ts';
import { SectionDrawing } from './section_drawing.ts';

/** The body of a page: all its blocks, and what the app puts above and below them. */
export const pageBlockComponentBuilder = (): BlockComponentBuilder => ({
  build: ({ node, header, footer }) => <PageBody node={node} header={header} footer={footer} />,
  takesChildren: true,
  isSelectable: false,
});

function PageBody({ node, header, footer }: { node: Node; header?: ReactNode; footer?: ReactNode }) {
  const { drawnBlocks } = useEditorView();
  const [drawing] = useState(() => new SectionDrawing());
  const before = useRef<readonly PageSection[]>([]);
  const sections = divideIntoSections(node.children, before.current);
  const [places] = useState(() => new Map<number, HTMLElement>());
  useLayoutEffect(() => {
    before.current = sections;
    drawnBlocks.page = {
      sections: sections.map(({ key, nodes }) => ({ nodes, place: places.get(key)! })),
      drawNow: (block) => drawing.drawNow(block),
    };
  }, [sections, places, drawnBlocks, drawing]);
  useEffect(() => () => drawing.close(), [drawing]);
  return (
    <>
      {header && <BesideThePage>{header}</BesideThePage>}
      {sections.map((section) => (
        <Section key={section.key} section={section} places={places} drawing={drawing} />
      ))}
      {footer && <BesideThePage>{footer}</BesideThePage>}
    </>
  );
}

const Section = memo(function Section({
  section,
  places,
  drawing,
}: {
  section: PageSection;
  places: Map<number, HTMLElement>;
  drawing: SectionDrawing;
}) {
  const { renderer, style } = useEditorView();
  const place = useRef<HTMLDivElement>(null);
  const [isDrawn, setDrawn] = useState(section.atOnce);
  const { key, nodes } = section;
  useLayoutEffect(() => {
    places.set(key, place.current!);
    return () => {
      places.delete(key);
    };
  }, [places, key]);
  useLayoutEffect(() => {
    if (!isDrawn) return drawing.await(place.current!, { nodes, draw: () => setDrawn(true) });
  }, [isDrawn, drawing, nodes]);
  // A guess until the browser has laid it out once and remembers.
  const height = nodes.length * 36;
  return (
    <div
      ref={place}
      className={css.section}
      style={{
        padding: style.padding,
        containIntrinsicBlockSize: `auto ${height}px`,
        minBlockSize: isDrawn ? undefined : height,
      }}
    >
      {isDrawn && nodes.map((node) => renderer.build(node))}
    </div>
  );
});

/** A tap above or below the text leaves the text; what stands there answers it afterwards. */
function BesideThePage({ children }: { children: ReactNode }) {
  const { state } = useEditorView();
  return (
    <div
      data-outside-text
      onClickCapture={() => {
        if (state.selection) state.selection = null;
      }}
    >
      {children}
    </div>
  );
}
