import { equals } from '~/base/equals.ts';
import { SettableState } from '~/base/store.ts';
import { send } from '~/bridge/dispatch.ts';
import { coversForgotten, keepCovers, readKeptCovers } from '~/platform/kept_covers.ts';

/** What a page's cover shows: a colour, a picture's address or path, or one of the app's own pictures. */
export interface PageCover {
  readonly type: 'color' | 'file' | 'asset';
  readonly selection: string;
}

const coverTypes = ['color', 'file', 'asset'] as const;

/** The cover that a document's page block names; undefined when it has none. */
export function coverOf(attributes: Readonly<Record<string, unknown>>): PageCover | undefined {
  const { cover_selection_type: stored, cover_selection: selection } = attributes;
  const type = coverTypes.find((name) => stored === `CoverType.${name}`);
  return type && typeof selection === 'string' ? { type, selection } : undefined;
}

/** The covers that were seen last, by their pages' ids: cards have them at once, also after a start. */
export const seenCovers = new SettableState<ReadonlyMap<string, PageCover | undefined>>(
  new Map(readKeptCovers().filter(isKept)),
);

function isKept(entry: unknown): entry is [string, PageCover] {
  if (!Array.isArray(entry)) return false;
  const [id, cover] = entry;
  return typeof id === 'string' && coverTypes.includes(cover?.type) && typeof cover.selection === 'string';
}

coversForgotten.subscribe(() => {
  seenCovers.state = new Map();
});

/** More cards than a start shows. */
const mostKept = 20;

export function rememberCover(documentId: string, cover: PageCover | undefined): void {
  if (equals(cover, seenCovers.state.get(documentId))) return;
  const others = [...seenCovers.state].filter(([id]) => id !== documentId);
  seenCovers.state = new Map([...others, [documentId, cover]]);
  keepCovers([...seenCovers.state].filter(([, cover]) => cover).slice(-mostKept));
}

/** Reads the cover of a document that isn't open. One that can't be read counts as none. */
export async function readPageCover(documentId: string): Promise<PageCover | undefined> {
  const answer = await send('GetDocumentData', { documentId });
  if (answer.kind === 'failure') return undefined;
  const { blocks, pageId } = answer.value;
  try {
    return coverOf(JSON.parse(blocks[pageId]?.data ?? '{}'));
  } catch {
    return undefined;
  }
}
