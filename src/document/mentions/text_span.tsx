/*
 * Decides how a run of text is drawn. Runs with a mention or formula attribute become atoms of one
 * letter each, and the rest go to `linkSpan`. Stored mentions are read only in `MentionBlock`,
 * which picks the drawing for a page or a date.
 */
import type { CSSProperties, ReactNode } from 'react';
import { attributeOf, textUnder } from '~/editor/core/attributes.ts';
import type { Node } from '~/editor/core/node.ts';
import { TextAtom } from '~/editor/services/blocks/editor_rich_text.tsx';
import type { TextRun } from '~/editor/services/blocks/editor_style.ts';
import { linkSpan } from '../style/link_span.tsx';
import { DateMention } from './date/date_mention.tsx';
import { InlineMathEquation } from './formula/inline_math_equation.tsx';
import { mentionKey, readMention } from './mention.ts';
import { PageMention } from './page/page_mention.tsx';

/** Draws what stands in a line in place of a letter, and links; other runs are left to the editor. */
export function textSpan(run: TextRun): ReactNode | undefined {
  const { node, insert, offset, style } = run;
  const mention = attributeOf(insert.attributes, mentionKey);
  const formula = attributeOf(insert.attributes, 'formula');
  if (mention === null && formula === null) return linkSpan(run);
  // Equal neighbours can share one run, so each letter gets its own atom and offset: two mentions
  // in a run at offset 7 stand at 7 and 8. If a letter has both attributes, the mention is drawn.
  return Array.from(insert.insert, (_, index) => {
    const place = { node, offset: offset + index, style };
    return (
      // biome-ignore lint/suspicious/noArrayIndexKey: each is the letter at that place
      <TextAtom key={index} length={1}>
        {mention === null ? (
          <InlineMathEquation {...place} formula={textUnder(insert.attributes, 'formula')} />
        ) : (
          <MentionBlock {...place} stored={mention} />
        )}
      </TextAtom>
    );
  });
}

interface MentionBlockProps {
  stored: unknown;
  node: Node;
  offset: number;
  style: CSSProperties | undefined;
}

function MentionBlock({ stored, ...place }: MentionBlockProps) {
  const mention = readMention(stored);
  if (mention?.type === 'page') return <PageMention pageId={mention.pageId} style={place.style} />;
  // A value that can't be read as a mention draws nothing inside its atom, which still counts as
  // one letter.
  return mention && <DateMention {...place} mention={mention} />;
}
