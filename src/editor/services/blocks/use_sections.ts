import { useLayoutEffect, useRef } from 'react';
import { divideIntoSections, type Section } from './page_sections.ts';

/** A long list in sections of about `size` items. Those in which nothing has changed are the same as last time. */
export function useSections<Item>(items: readonly Item[], size: number): readonly Section<Item>[] {
  const before = useRef<readonly Section<Item>[]>(undefined);
  const sections = divideIntoSections(items, size, before.current);
  useLayoutEffect(() => {
    before.current = sections;
  }, [sections]);
  return sections;
}
