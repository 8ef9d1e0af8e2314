import { type CSSProperties, useEffect, useId, useState } from 'react';
import firstShapes from './first_shapes.json';
import table from './icon_table.json';
import css from './svg_icon.module.css';

/** An icon of the catalogue, such as "16x/add"; the number is the size that it was drawn for. */
export type IconName = keyof typeof table;

/** Drawings that point along the line of reading turn round with it. */
const turning = new Set<string>([
  ...['arrow-right', 'chevron-left', 'chevron-right', 'list', 'list-collapse', 'list-indent-decrease'],
  ...['list-indent-increase', 'panel-left-close', 'redo-2', 'text-quote', 'undo-2'],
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

/** By the names of their drawings. */
let shapes: Readonly<Record<string, string>> = firstShapes;
let loading: Promise<void> | undefined;

/** Only the icons of the first screens are there from the start. */
export function loadIcons(): Promise<void> {
  loading ??= readIcons();
  return loading;
}

async function readIcons(): Promise<void> {
  try {
    const { default: furtherShapes } = await import('./further_shapes.json');
    shapes = { ...firstShapes, ...furtherShapes };
  } catch {
    // Without a network the next icon tries again.
    loading = undefined;
  }
}

export function SvgIcon(props: SvgIconProps) {
  const id = useId();
  const shape = shapes[table[props.icon]];
  // A drawing may name a part of itself, such as a gradient: each icon on the page has its own.
  return shape === undefined ? <ComingIcon {...props} /> : drawIcon(props, shape.replaceAll('own-', id));
}

/** Keeps the place of an icon that isn't loaded yet. */
function ComingIcon(props: SvgIconProps) {
  const [isThere, setThere] = useState(false);
  useEffect(() => {
    void loadIcons().then(() => setThere(shapes !== firstShapes));
  }, []);
  return isThere ? <SvgIcon {...props} /> : drawIcon(props, '');
}

function drawIcon(
  { icon, size, color, keepColors = false, label, className = '', style }: SvgIconProps,
  shape: string,
) {
  const side = size ?? (Number.parseInt(icon, 10) || 16);
  const kinds = [
    css.icon,
    !keepColors && css.tinted,
    color && css.colored,
    turning.has(table[icon]) && css.turning,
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
