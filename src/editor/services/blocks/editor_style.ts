import type { CSSProperties, ReactNode } from 'react';
import type { Node } from '~/editor/core/node.ts';
import type { TextInsert } from '~/editor/core/text_operation.ts';

/** One stretch of text with equal looks. */
export interface TextRun {
  readonly node: Node;
  /** Where it begins in the block's text. */
  readonly offset: number;
  readonly insert: TextInsert;
  readonly style: CSSProperties | undefined;
}

/** How an editor's text looks. Colours are CSS colours. */
export interface EditorStyle {
  /** The room beside each top-level block, as CSS padding. */
  readonly padding: string;
  readonly text: CSSProperties;
  /** What the text attributes of these names add. */
  readonly attributes: Readonly<Record<TextLook, CSSProperties>>;
  /**
   * Draws a run in its own way, such as a link that can be tapped; undefined leaves it to the editor.
   * It must show the run's very text, or one `TextAtom` for all of it.
   */
  readonly textSpanDecorator?: (run: TextRun) => ReactNode | undefined;
  /** "ltr", "rtl" or "auto" for blocks that say nothing themselves. Left out, each follows its own words. */
  readonly defaultTextDirection?: string | null;
  readonly cursorColor: string;
  readonly selectionColor: string;
  readonly dragHandleColor: string;
  readonly dragHandleWidth: number;
  /** The ball at the end of a handle, across. */
  readonly dragHandleBallSize: number;
  readonly magnifierSize: { readonly width: number; readonly height: number };
  /** Whether the device answers a long press and a dragged handle. */
  readonly hapticFeedback: boolean;
}

export type TextLook = 'bold' | 'italic' | 'underline' | 'strikethrough' | 'href' | 'code';

export const standardEditorStyle: EditorStyle = {
  padding: '0 20px',
  text: { fontSize: 16, lineHeight: 1.5 },
  attributes: {
    bold: { fontWeight: 600 },
    italic: { fontStyle: 'italic' },
    underline: { textDecorationLine: 'underline' },
    strikethrough: { textDecorationLine: 'line-through' },
    href: { textDecorationLine: 'underline', color: 'var(--accent-text)' },
    code: { fontFamily: 'var(--font-mono)', background: 'var(--sunken)' },
  },
  cursorColor: '#00bcf0',
  selectionColor: 'rgb(111 201 231 / 21%)',
  dragHandleColor: '#00bcf0',
  dragHandleWidth: 2,
  dragHandleBallSize: 12,
  magnifierSize: { width: 144, height: 96 },
  hapticFeedback: true,
};

/** The second style over the first. Their lines below and through the text are all drawn. */
export function combineTextStyle(style: CSSProperties, other: CSSProperties | undefined): CSSProperties {
  if (!other) return style;
  const lines = [style, other].flatMap(({ textDecorationLine = '' }) => textDecorationLine.split(' '));
  // Browsers drop a list that names one twice.
  const textDecorationLine = [...new Set(lines.filter(Boolean))].join(' ');
  return { ...style, ...other, ...(textDecorationLine && { textDecorationLine }) };
}
