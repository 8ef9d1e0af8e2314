/** By then all has unfolded. */
const longest = 400;

/** Scrolls along while properties unfold in a list, so that they come into sight, the first of them above all. */
export function followUnfolding(list: HTMLElement, fieldIds: readonly string[]): void {
  const show = () => {
    const places = fieldIds.map((id) => list.querySelector(`[data-id="${CSS.escape(id)}"]`));
    for (const place of [places.at(-1), places[0]]) place?.scrollIntoView({ block: 'nearest' });
  };
  const sizes = new ResizeObserver(show);
  sizes.observe(list);
  setTimeout(() => sizes.disconnect(), longest);
}
