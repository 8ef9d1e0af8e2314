import { addressOf } from '~/ui_kit/stack/route_table.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import type { View } from '../views/view_cache.ts';
import type { PageArguments } from './page_types.tsx';

/** The paths under which pages open, by their layout. */
export const viewRoutePaths: Readonly<Record<ViewLayoutPB, string>> = {
  [ViewLayoutPB.Document]: '/docs',
  [ViewLayoutPB.Grid]: '/grid',
  [ViewLayoutPB.Board]: '/board',
  [ViewLayoutPB.Calendar]: '/calendar',
};

/** What the page of a view finds in its address. */
export interface ViewPageParameters {
  readonly id: string;
  /** The name to show until the page is loaded. */
  readonly title: string;
  readonly arguments: PageArguments;
}

export const viewAddress = (
  { id, name, layout }: Pick<View, 'id' | 'name' | 'layout'>,
  { rowId }: PageArguments = {},
): string =>
  addressOf(viewRoutePaths[layout], {
    id,
    title: name,
    arguments: rowId && JSON.stringify({ row_id: rowId }),
  });

/** An address can come from anywhere. Undefined when it names no page. */
export function readViewAddress(parameters: URLSearchParams): ViewPageParameters | undefined {
  const id = parameters.get('id') ?? '';
  if (!isId(id)) return undefined;
  return { id, title: parameters.get('title') ?? '', arguments: readArguments(parameters.get('arguments')) };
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
