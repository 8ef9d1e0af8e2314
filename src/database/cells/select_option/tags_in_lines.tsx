import { createContext, useContext, useLayoutEffect, useRef, useState } from 'react';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';
import css from './select_option.module.css';
import { SelectOptionTag } from './select_option_tag.tsx';

/** Hears how high a cell's content is that may need more room than its row has. */
export const CellHeightContext = createContext<
  ((cell: Element, fieldId: string, height: number) => void) | undefined
>(undefined);

/** A row grows by its tags up to so many lines. */
const mostLines = 4;
/** So many lines fit into any row, and so many tags into them. */
const usualLines = 2;

interface TagsInLinesProps {
  readonly fieldId: string;
  readonly chosen: readonly SelectOptionPB[];
}

/** A cell's tags in as many lines as they need, or else with the number of those that have no room. */
export function TagsInLines({ fieldId, chosen }: TagsInLinesProps) {
  const place = useRef<HTMLDivElement>(null);
  const tell = useContext(CellHeightContext);
  const [fitting, setFitting] = useState<{ readonly of: typeof chosen; readonly count: number }>();
  // All are drawn once, to see how many fit.
  const count = fitting?.of === chosen ? fitting.count : chosen.length;
  useLayoutEffect(() => {
    const element = place.current!;
    // These need no look, and a table may have thousands of them.
    if (chosen.length <= usualLines) return tell?.(element, fieldId, 0);
    const tags = [...element.children] as HTMLElement[];
    if (count === chosen.length) {
      const lines = [...new Set(tags.map(({ offsetTop }) => offsetTop))];
      const end = lines[mostLines];
      if (end !== undefined) {
        const inSight = tags.findIndex(({ offsetTop }) => offsetTop === end);
        // The last one gives way to the number.
        return setFitting({ of: chosen, count: Math.max(1, inSight - 1) });
      }
    }
    tell?.(element, fieldId, element.offsetHeight);
  }, [fieldId, chosen, count, tell]);
  return (
    <div ref={place} className={`${css.tags} ${css.desktopGrid}`}>
      {chosen.slice(0, count).map((option) => (
        <SelectOptionTag key={option.id} option={option} />
      ))}
      {count < chosen.length && <span className={css.more}>{`+${chosen.length - count}`}</span>}
    </div>
  );
}
