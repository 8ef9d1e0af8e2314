/*
 * Turns a person's appearance settings into the style with which the editor draws documents. It
 * starts from `standardEditorStyle` and replaces only what documents do differently. The chosen
 * size also goes into a CSS variable, which `documentFontSize` reads, so that sizes built on it
 * follow the setting.
 */
import type { CSSProperties } from 'react';
import { type Argb, cssColor } from '~/base/color_text.ts';
import { type EditorStyle, standardEditorStyle } from '~/editor/services/blocks/editor_style.ts';
import type { DocumentAppearance } from '~/settings/document_appearance.ts';
import { byDayOrNight } from '~/ui_kit/theme/by_day_or_night.ts';
import { fontStyleWithFallback } from '~/ui_kit/theme/font_style.ts';
import { textSpan } from '../mentions/text_span.tsx';

/** The size that the person has chosen for documents. Headings are set larger by it. */
export const documentFontSize = 'var(--document-font-size, 16px)';

/** How the text of documents looks on this device. `padding` is the room beside it, as CSS padding. */
export function customizeEditorStyle(
  appearance: DocumentAppearance,
  padding = '0 var(--beside-text, 20px)',
): EditorStyle {
  const { fontSize, fontFamily, cursorColor, selectionColor, defaultTextDirection } = appearance;
  // Compares with `undefined` because 0 is a colour as well: a plain truth test would take it for
  // no choice.
  const color = (chosen: Argb | undefined, usual: string) =>
    chosen === undefined ? usual : cssColor(chosen);
  // Taken out to be spread again below, since a new `attributes` object replaces the standard one
  // whole. Code is 2px smaller than the text, 14 for 16, and never below 0.
  const { attributes } = standardEditorStyle;
  return {
    ...standardEditorStyle,
    padding,
    text: {
      ...fontStyleWithFallback(fontFamily, { fontSize, lineHeight: 1.5, color: 'var(--text)' }),
      '--document-font-size': `${fontSize}px`,
    } as CSSProperties,
    attributes: {
      ...attributes,
      bold: { ...attributes.bold, color: 'var(--bold-ink, var(--text-strong))' },
      code: {
        fontFamily: 'var(--font-mono)',
        fontSize: Math.max(0, fontSize - 2),
        fontStyle: 'italic',
        fontWeight: 400,
        color: byDayOrNight('#c0271c', '#ff9a90'),
        background: 'rgb(158 158 158 / 30%)',
      },
    },
    textSpanDecorator: textSpan,
    defaultTextDirection,
    cursorColor: color(cursorColor, standardEditorStyle.cursorColor),
    selectionColor: color(selectionColor, standardEditorStyle.selectionColor),
  };
}
