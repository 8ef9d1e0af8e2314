import { Children, createElement, type ReactNode } from 'react';

/** Free height; with a colour a strip as wide as its place. */
export function VerticalSpace({ height, color }: { height: number | string; color?: string }) {
  const inlineSize = color ? '100%' : 0;
  return <div aria-hidden style={{ flex: 'none', blockSize: height, inlineSize, background: color }} />;
}

export function HorizontalSpace({ width }: { width: number | string }) {
  return <div aria-hidden style={{ flex: 'none', inlineSize: width, blockSize: 0 }} />;
}

interface SeparatedColumnProps {
  children: ReactNode;
  separatorBuilder: () => ReactNode;
  crossAxisAlignment?: 'start' | 'center' | 'end' | 'stretch';
}

/** Puts a separator between every two children, never before the first or after the last. */
export function SeparatedColumn({
  children,
  separatorBuilder,
  crossAxisAlignment = 'center',
}: SeparatedColumnProps) {
  const column = Children.toArray(children).flatMap((child, index) =>
    index === 0 ? [child] : [separatorBuilder(), child],
  );
  const style = { display: 'flex', flexDirection: 'column', alignItems: crossAxisAlignment } as const;
  return createElement('div', { style }, ...column);
}
