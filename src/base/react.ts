import {
  type DependencyList,
  useCallback,
  useEffect,
  useReducer,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';

/** A `Store`, a `Bloc`, and whatever else holds a state that is replaced when it changes. */
interface Readable<State> {
  readonly state: State;
  readonly subscribe: (listener: () => void) => () => void;
}

/**
 * What a store holds, or the part of it that `select` picks. The element is drawn again only when that is
 * another object, so pick one and make none.
 */
export function useStore<State>(store: Readable<State>): State;
export function useStore<State, Part>(store: Readable<State>, select: (state: State) => Part): Part;
export function useStore<State>(store: Readable<State>, select = (state: State): unknown => state): unknown {
  return useSyncExternalStore(store.subscribe, () => select(store.state));
}

/**
 * What `load` answers, undefined until then, and the way to load again. It is called when the element is
 * first there, and again when it is another function.
 */
export function useLoading<Outcome>(load: () => Promise<Outcome>): [Outcome | undefined, () => void] {
  const [outcome, setOutcome] = useState<Outcome>();
  const latest = useRef<Promise<Outcome>>(undefined);
  const loadAgain = useCallback(() => {
    const loading = load();
    latest.current = loading;
    setOutcome(undefined);
    void loading.then((answer) => {
      if (latest.current === loading) setOutcome(answer);
    });
  }, [load]);
  useEffect(loadAgain, [loadAgain]);
  return [outcome, loadAgain];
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
