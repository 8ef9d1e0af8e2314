import { type Address, addressOf } from '~/ui_kit/stack/address.ts';
import type { View } from '../views/view_cache.ts';
import { pageKindOf, viewPaths } from './page_kinds.ts';
import type { PageArguments } from './page_types.tsx';

/** What the page of a view finds in its address. */
export interface ViewPageParameters {
  readonly id: string;
  /** The name to show until the page is loaded; empty for a page that nobody has named. */
  readonly title: string | undefined;
  readonly arguments: PageArguments;
}

export const viewAddress = (
  view: Pick<View, 'id' | 'name' | 'layout'>,
  { rowId, tabId, blockId }: PageArguments = {},
): Address =>
  addressOf(pageKindOf(view).path, {
    id: view.id,
    title: view.name,
    arguments:
      rowId || tabId || blockId
        ? JSON.stringify({ row_id: rowId, tab_id: tabId, block_id: blockId })
        : undefined,
  });

/** An address can come from anywhere. Undefined when it names no page. */
export function readViewAddress(parameters: URLSearchParams): ViewPageParameters | undefined {
  const id = parameters.get('id') ?? '';
  if (!isId(id)) return undefined;
  return {
    id,
    title: parameters.get('title') ?? undefined,
    arguments: readArguments(parameters.get('arguments')),
  };
}

/** Reads the address of one of the app's own pages; undefined for any other. */
export function readOwnAddress(address: string): ViewPageParameters | undefined {
  const { host, pathname, searchParams } = new URL(address);
  const isOwn = host === globalThis.location?.host && viewPaths.some((path) => path === pathname);
  return isOwn ? readViewAddress(searchParams) : undefined;
}

function readArguments(text: string | null): PageArguments {
  try {
    const { row_id: rowId, tab_id: tabId, block_id: blockId } = JSON.parse(text ?? '{}') ?? {};
    return {
      ...(isId(rowId) && { rowId }),
      ...(isId(tabId) && { tabId }),
      ...(isId(blockId) && { blockId }),
    };
  } catch {
    return {};
  }
}

/** Ids are short and free of blanks, whichever core has made them. */
const isId = (id: unknown): id is string => typeof id === 'string' && /^[\w-]{1,64}$/.test(id);
