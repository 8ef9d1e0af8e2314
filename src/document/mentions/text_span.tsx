import type { CSSProperties, ReactNode } from 'react';
import { attributeOf } from '~/editor/core/attributes.ts';
import { TextAtom } from '~/editor/services/blocks/editor_rich_text.tsx';
import type { TextRun } from '~/editor/services/blocks/editor_style.ts';
import { linkSpan } from '../style/link_span.tsx';
import { mentionKey, readMention } from './mention.ts';
import { PageMention } from './page_mention.tsx';

/** Draws what stands in a line in place of a letter, and links; other runs are left to the editor. */
export function textSpan(run: TextRun): ReactNode | undefined {
  const { insert, offset, style } = run;
  const stored = attributeOf(insert.attributes, mentionKey);
  if (stored === null) return linkSpan(run);
  return Array.from(insert.insert, (_, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: each is the letter at that place
    <TextAtom key={index} length={1}>
      <MentionBlock stored={stored} style={style} run={run} offset={offset + index} />
    </TextAtom>
  ));
}

interface MentionBlockProps {
  stored: unknown;
  style: CSSProperties | undefined;
  run: TextRun;
  offset: number;
}

function MentionBlock({ stored, style }: MentionBlockProps) {
  const mention = readMention(stored);
  return mention?.type === 'page' ? <PageMention pageId={mention.pageId} style={style} /> : null;
}
