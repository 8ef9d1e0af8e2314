import { describeError } from '~/base/describe_error.ts';
import { logError, logWarning } from '../log.ts';

/**
 * What people have typed and the core hasn't stored yet. A message that leaves together with the page dies with
 * it, so this is put aside when the page goes, and the next start takes it up again, whichever tab that is in.
 * While a page lives only `holdThroughCrash` writes: holding anything else costs no more than naming it.
 */
export interface Unsaved {
  /** Says who can take it up again. All of it must survive as JSON. */
  readonly kind: string;
}

/** With whoever has written it, since the next start may be somebody else's. */
interface PutAside extends Unsaved {
  readonly writer?: string;
}

/** Where it lies: the browser's own small store, the only one that a page on its way out can still write to. */
const prefix = 'unsaved ';
const newPage = () => `${prefix}${Date.now().toString(36)}${Math.random().toString(36).slice(2)} `;

let page = newPage();
let writer: string | undefined;
const held = new Map<string, () => Unsaved | undefined>();
const putAside = new Set<string>();
/** What stays aside also while the page lives. */
const heldThroughCrash = new Set<string>();

/**
 * Holds something until the function that it returns is called: when it is stored, or given up. `name` says which
 * text or page it belongs to; whoever holds the same later takes its place. Undefined when there is nothing at the moment.
 */
export function holdUnsaved(name: string, describe: () => Unsaved | undefined): () => void {
  held.set(name, describe);
  return () => {
    if (held.get(name) !== describe) return;
    held.delete(name);
    forget(name);
  };
}

/** The same for what takes long, such as a pasted sheet: it is put aside at once, since nobody hears of a crash. */
export function holdThroughCrash(name: string, unsaved: Unsaved): () => void {
  const release = holdUnsaved(name, () => unsaved);
  heldThroughCrash.add(name);
  putOneAside(name, unsaved);
  return () => {
    heldThroughCrash.delete(name);
    release();
  };
}

/** Says who writes from now on, and whose words may be taken up. Whoever has no account has no name. */
export const writeAs = (name: string | undefined): void => {
  writer = name;
};

/** The page may go at any moment from now on. */
export function putUnsavedAside(): void {
  for (const [name, describe] of held) {
    const unsaved = describe();
    if (unsaved) putOneAside(name, unsaved);
  }
}

function putOneAside(name: string, unsaved: Unsaved): void {
  try {
    localStorage.setItem(page + name, JSON.stringify({ ...unsaved, writer } satisfies PutAside));
    putAside.add(name);
  } catch (error) {
    logWarning(`What isn't saved can't be put aside: ${describeError(error)}`);
  }
}

/** The page stays after all, and holds by itself what isn't stored yet. */
export function takeUnsavedBack(): void {
  for (const name of putAside) if (!heldThroughCrash.has(name)) forget(name);
}

/** Whatever becomes of this page: what isn't stored by now is for the next start. */
export function leaveUnsaved(): void {
  putUnsavedAside();
  held.clear();
  putAside.clear();
  page = newPage();
}

/**
 * Hands all that the same person has left to `takeUp`, oldest first. What that answers with false stays for a later
 * start, and so does what others have left.
 */
export async function takeUpUnsaved(takeUp: (unsaved: Unsaved) => Promise<boolean>): Promise<void> {
  for (const key of keysLeft()) {
    try {
      const { writer: itsWriter, ...unsaved }: PutAside = JSON.parse(localStorage.getItem(key)!);
      if (itsWriter === writer && (await takeUp(unsaved))) localStorage.removeItem(key);
    } catch (error) {
      logError(`What was left unsaved can't be taken up: ${describeError(error)}`);
    }
  }
}

/** Whether an earlier page has left something. */
export const isUnsavedLeft = (): boolean => keysLeft().length > 0;

function keysLeft(): string[] {
  try {
    return Object.keys(localStorage)
      .filter((key) => key.startsWith(prefix) && !key.startsWith(page))
      .sort();
  } catch {
    // A browser that keeps nothing has nothing left.
    return [];
  }
}

function forget(name: string): void {
  if (putAside.delete(name)) localStorage.removeItem(page + name);
}
