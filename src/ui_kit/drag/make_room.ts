/** Where an item begins and ends along its list, in the order of the list. */
export interface Span {
  readonly start: number;
  readonly end: number;
}

/** What is under way in one list: an item leaves its place, one comes in at a place, or both. */
export interface Gap {
  readonly from: number | undefined;
  readonly to: number | undefined;
  /** The length of the item that comes in from another list. */
  readonly length: number;
}

/** How far an item moves aside, so that the gap is where the lifted item will be put down. */
export function makeRoom(index: number, spans: readonly Span[], { from, to, length }: Gap): number {
  const at = (place: number) => spans[place]!;
  if (from !== undefined && to !== undefined) {
    if (index === from) return to > from ? at(to).end - at(from).end : at(to).start - at(from).start;
    if (index > from && index <= to) return at(from).start - at(from + 1).start;
    if (index < from && index >= to) return at(from).end - at(from - 1).end;
    return 0;
  }
  if (from !== undefined) return index > from ? at(from).start - at(from + 1).start : 0;
  if (to === undefined || index < to) return 0;
  const gap = spans.length > 1 ? at(1).start - at(0).end : 0;
  return length + gap;
}
