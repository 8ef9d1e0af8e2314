import type { CSSProperties } from 'react';
import { type Attributes, attributeOf } from '~/editor/core/attributes.ts';
import { fontFamilies } from '~/ui_kit/theme/font_style.ts';
import { combineTextStyle, type EditorStyle, type TextLook } from './editor_style.ts';
import { groundOf, inkOf } from './ground.ts';

/** What a run's attributes add to the look of the text around it; undefined for plain text. */
export function textRunStyle(
  attributes: Attributes | undefined,
  looks: EditorStyle['attributes'],
): CSSProperties | undefined {
  if (!attributes) return undefined;
  let style: CSSProperties | undefined;
  const add = (other: CSSProperties) => {
    style = combineTextStyle(style ?? {}, other);
  };
  for (const look of ['bold', 'italic', 'underline', 'strikethrough', 'href', 'code'] as const) {
    if (isOn(look, attributeOf(attributes, look))) add(looks[look]);
  }
  // What a search has found stays visible on marked text.
  const marked = attributeOf(attributes, 'find_bg_color') ?? attributeOf(attributes, 'bg_color');
  const ground = groundOf(marked);
  if (ground) add({ background: ground.background, color: ground.color });
  const ink = inkOf(attributeOf(attributes, 'font_color'), marked);
  if (ink) add({ color: ink });
  const family = attributeOf(attributes, 'font_family');
  if (typeof family === 'string') add({ fontFamily: fontFamilies(family) });
  const size = attributeOf(attributes, 'font_size');
  // Its line grows with it, in a heading, too: no letter reaches over the lines around it.
  if (typeof size === 'number') add({ fontSize: Math.min(Math.max(size, 8), 96), lineHeight: 1.5 });
  return style;
}

const isOn = (look: TextLook, value: unknown) =>
  look === 'href' ? typeof value === 'string' : value === true;
