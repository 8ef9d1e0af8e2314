/** The list with the item at `from` moved so that it stands at `to`; the others close up. */
export function moveTo<Item>(list: readonly Item[], from: number, to: number): Item[] {
  const moved = [...list];
  const [item] = moved.splice(from, 1);
  if (item !== undefined) moved.splice(to, 0, item);
  return moved;
}
