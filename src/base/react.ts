import { type DependencyList, useEffect, useReducer, useRef, useSyncExternalStore } from 'react';
import type { Bloc } from './bloc.ts';
import { equals } from './equals.ts';

/** The bloc's whole state; the element is drawn again at each new one. */
export const useBloc = <State>(bloc: Bloc<never, State>): State =>
  useSyncExternalStore(bloc.subscribe, () => bloc.state);

/** A part of the bloc's state; the element is drawn again only when that part changes. */
export function useBlocSelector<State, Part>(bloc: Bloc<never, State>, select: (state: State) => Part): Part {
  const last = useRef<{ part: Part } | undefined>(undefined);
  return useSyncExternalStore(bloc.subscribe, () => {
    const part = select(bloc.state);
    if (!last.current || !equals(last.current.part, part)) last.current = { part };
    return last.current.part;
  });
}

/** A bloc that lives as long as the element, or until one of `keys` changes. */
export function useOwnBloc<Owned extends { isClosed: boolean; close(): Promise<void> }>(
  make: () => Owned,
  keys: DependencyList,
): Owned {
  const held = useRef<{ bloc: Owned; keys: DependencyList } | undefined>(undefined);
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  if (!held.current || !sameKeys(held.current.keys, keys)) held.current = { bloc: make(), keys };
  const { bloc } = held.current;
  useEffect(() => {
    if (bloc.isClosed) {
      // The element was hidden, which closed its bloc, and is shown again.
      held.current = undefined;
      drawAgain();
      return;
    }
    return () => void bloc.close();
  }, [bloc]);
  return bloc;
}

const sameKeys = (a: DependencyList, b: DependencyList) =>
  a.length === b.length && a.every((key, index) => Object.is(key, b[index]));
