import type { DropZone } from '~/ui_kit/drag/drop_zone.ts';
import type { ViewDrop } from '~/workspace/tree/view_drop.ts';
import { movePage } from '~/workspace/views/change_page.ts';
import type { View } from '~/workspace/views/view_cache.ts';

/** Lets a drop target take the pages for which there is a place. */
export const takePages = (findPlace: (draggedId: string, zone: DropZone) => ViewDrop | undefined) => ({
  accepts: ({ id }: View, zone: DropZone) => findPlace(id, zone) !== undefined,
  onDropped: ({ id }: View, zone: DropZone) => {
    const place = findPlace(id, zone);
    if (place) void movePage(id, place);
  },
});
