import { type Address, addressOf } from '~/ui_kit/stack/address.ts';
import type { View } from '../views/view_cache.ts';
import { pageKindOf } from './page_kinds.ts';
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
  { rowId }: PageArguments = {},
): Address =>
  addressOf(pageKindOf(view).path, {
    id: view.id,
    title: view.name,
    arguments: rowId && JSON.stringify({ row_id: rowId }),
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

function readArguments(text: string | null): PageArguments {
  try {
    const rowId: unknown = JSON.parse(text ?? '{}')?.row_id;
    return typeof rowId === 'string' && isId(rowId) ? { rowId } : {};
  } catch {
    return {};
  }
}

/** Ids are short and free of blanks, whichever core has made them. */
const isId = (text: string): boolean => /^[\w-]{1,64}$/.test(text);
