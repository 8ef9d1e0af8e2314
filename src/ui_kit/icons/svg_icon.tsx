import { type CSSProperties, useId } from 'react';
import shapes from './icon_shapes.json';
import table from './icon_table.json';
import css from './svg_icon.module.css';

/** An icon of the catalogue, such as "16x/add"; the number is the size that it was drawn for. */
export type IconName = keyof typeof table;

/** Drawings that point along the line of reading turn round with it. */
const turning = new Set<string>([
  ...['arrow-right', 'chevron-left', 'chevron-right', 'list', 'list-collapse', 'list-indent-decrease'],
  ...['list-indent-increase', 'panel-left-close', 'text-quote'],
]);

interface SvgIconProps {
  icon: IconName;
  /** Width and height; by default the size that the icon was drawn for. */
  size?: number | string;
  /** Any CSS colour, by default that of the text around the icon. */
  color?: string;
  /** Shows marks such as the logo in the colours that they were drawn in. */
  keepColors?: boolean;
  /** What a screen reader says. Leave it out where a text or a button's name says it already. */
  label?: string;
  className?: string;
  style?: CSSProperties;
}

export function SvgIcon({
  icon,
  size,
  color,
  keepColors = false,
  label,
  className = '',
  style,
}: SvgIconProps) {
  const drawing = table[icon] as keyof typeof shapes;
  // A drawing may name a part of itself, such as a gradient: each icon on the page has its own.
  const shape = shapes[drawing].replaceAll('own-', useId());
  const side = size ?? (Number.parseInt(icon, 10) || 16);
  const kinds = [
    css.icon,
    !keepColors && css.tinted,
    color && css.colored,
    turning.has(drawing) && css.turning,
    className,
  ];
  return (
    <svg
      className={kinds.filter(Boolean).join(' ')}
      viewBox="0 0 24 24"
      style={{ inlineSize: side, blockSize: side, color, ...style }}
      role={label ? 'img' : undefined}
      aria-label={label}
      aria-hidden={label ? undefined : true}
      // biome-ignore lint/security/noDangerouslySetInnerHtml: the shapes are files of this project
      dangerouslySetInnerHTML={{ __html: shape }}
    />
  );
}
