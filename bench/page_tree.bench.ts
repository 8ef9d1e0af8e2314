import { create, type DescMessage, type MessageInitShape, toBinary } from '@bufbuild/protobuf';
import { connectTo } from '~/bridge/connection.ts';
import { notificationPort } from '~/bridge/notifications.ts';
import type { PostObject } from '~/bridge/protocol/native_core.ts';
import { type NotificationKind, notificationKinds } from '~/bridge/protocol/notifications.ts';
import { listRows } from '~/workspace/tree/tree_rows.ts';
import { ViewCache } from '~/workspace/views/view_cache.ts';
import { FFIResponseSchema } from '~proto/envelope_pb.ts';
import { ChildViewUpdatePBSchema, RepeatedViewPBSchema, type ViewPBSchema } from '~proto/folder_pb.ts';
import { SubscribeObjectSchema } from '~proto/notification_pb.ts';
import { type Measurement, median } from './measurement.ts';

const encode = <Schema extends DescMessage>(schema: Schema, message: MessageInitShape<Schema>) =>
  toBinary(schema, create(schema, message));

/** 20 pages with 500 inside each. */
const branch = (
  id: string,
  parentViewId: string,
  childViews: MessageInitShape<typeof ViewPBSchema>[] = [],
) => ({
  id,
  parentViewId,
  name: `Notes on ${id}`,
  childViews,
});
const numbers = (length: number) => Array.from({ length }, (_, index) => index);
/**
 * 20 pages and 20 × 499 within them make 10,000 in all.
 */
const items = numbers(20).map((page) => {
  const inner = numbers(499).map((index) => branch(`page${page}-${index}`, `page${page}`));
  return branch(`page${page}`, 'workspace', inner);
});
/**
 * Encoded once and outside the rounds, so that loading times the decoding and the cache but not
 * this work.
 */
const answer = encode(FFIResponseSchema, { payload: encode(RepeatedViewPBSchema, { items }) });

/** Rows on a phone's screen, and those drawn ahead. */
const rowsInSight = 40;

export default async function measurePageTree(): Promise<Measurement[]> {
  // Does nothing until the bridge hands over its function through storePostObject; asyncEvent and
  // notify both read the variable when they are called.
  let post: PostObject = () => {};
  connectTo({
    initSdk: async () => 0,
    storePostObject: (given) => {
      post = given;
    },
    setStreamPort: () => {},
    // The request isn't looked at: whatever is asked, the answer is the whole tree.
    asyncEvent: (port) => post(port, answer),
    backendLog: () => {},
  });
  const notify = (kind: NotificationKind, id: string, payload: Uint8Array) => {
    const { source, ty } = notificationKinds[kind];
    post(notificationPort(), encode(SubscribeObjectSchema, { source, ty, id, payload }));
  };

  const loading: number[] = [];
  const listing: number[] = [];
  const renaming: number[] = [];
  for (const round of numbers(15)) {
    const cache = new ViewCache();
    let begin = performance.now();
    await cache.loadWorkspace('workspace');
    loading.push(performance.now() - begin);

    begin = performance.now();
    // Only page0 counts as open, so its inner pages are listed and those of the other 19 are not.
    const rows = listRows(cache.childIds('workspace')!, cache, (id) => id === 'page0');
    listing.push(performance.now() - begin);

    // Each row in sight looks whether its page is still the same, as React does.
    let changed = 0;
    for (const { viewId } of rows.slice(0, rowsInSight)) {
      // Views are compared by identity. The cache has to keep the same object for each page that
      // didn't change, or rows would count as changed without need.
      let shown = cache.view(viewId);
      cache.subscribe(() => {
        if (cache.view(viewId) !== shown) changed += 1;
        shown = cache.view(viewId);
      });
    }
    // The renamed page must be among the first 40 rows, where the subscribers are. The round
    // number makes the name differ from the one loaded.
    const view = { ...branch('page0-7', 'page0'), name: `New name ${round}` };
    begin = performance.now();
    const update = { parentViewId: 'page0', updateChildViews: [view] };
    // Nothing is awaited before the count is checked, so decoding, cache and subscribers must all
    // have run when notify returns. The time includes encoding the update.
    notify('DidUpdateChildViews', 'page0', encode(ChildViewUpdatePBSchema, update));
    renaming.push(performance.now() - begin);
    if (changed !== 1) throw new Error(`A new name changed ${changed} rows.`);
    cache.dispose();
  }
  return [
    { name: '10,000 pages: from the answer to the cache', value: median(loading), unit: 'ms', limit: 100 },
    { name: 'listing the rows with 500 pages in an open one', value: median(listing), unit: 'ms', limit: 5 },
    {
      name: 'a new name, until the one row that shows it knows',
      value: median(renaming),
      unit: 'ms',
      limit: 1,
    },
  ];
}
