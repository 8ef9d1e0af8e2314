import { type Dispatch, type RefObject, type SetStateAction, useContext, useEffect, useState } from 'react';
import { type Beginning, beginAt, followBeginning } from './beginning.ts';
import type { KeptValue } from './layer.ts';
import { LayerContext } from './use_page.ts';

/** A state with which an element begins again after a reload. `name` tells it from all else that the page keeps. */
export function useKept<Value extends KeptValue>(
  name: string,
): [Value | undefined, Dispatch<SetStateAction<Value | undefined>>] {
  const held = useContext(LayerContext);
  const [value, setValue] = useState(() => held?.layer.kept?.[name] as Value | undefined);
  useEffect(() => (value === undefined ? undefined : held?.keep?.(name, value)), [held, name, value]);
  return [value, setValue];
}

/** For what scrolls by itself within a page, such as a table in a text: a reload begins it where it was left. */
export function useOwnBeginning(frame: RefObject<HTMLElement | null>, name: string): void {
  const held = useContext(LayerContext);
  useEffect(() => {
    const { layer, keep } = held ?? {};
    if (!layer || !keep) return undefined;
    const left = layer.kept?.[name] as Beginning | undefined;
    const endBeginning = left && beginAt(frame.current!, left);
    let forget = left && keep(name, left);
    const endFollowing = followBeginning(frame.current!, (beginning) => {
      if (beginning) forget = keep(name, beginning);
      else forget?.();
    });
    return () => {
      endBeginning?.();
      endFollowing();
      forget?.();
    };
  }, [held, frame, name]);
}
