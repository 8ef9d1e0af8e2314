type Look = () => void;

const watched = new Map<Element, Set<Look>>();

/**
 * One for all lists. A new one hears of every size first, and when it is made in the midst of a drawing, as by a list
 * within a list, the browser puts that off to the next frame and reports an error.
 */
const observer = () =>
  new ResizeObserver((entries) => {
    for (const look of new Set(entries.flatMap(({ target }) => [...(watched.get(target) ?? [])]))) look();
  });
let sizes: ResizeObserver | undefined;

/**
 * Calls `look` before the next frame, and whenever what a list lies in has another size. Answers with the end of it.
 */
export function watchSizes(list: Element, around: readonly Element[], look: Look): () => void {
  sizes ??= observer();
  for (const element of around) {
    const looks = watched.get(element);
    if (looks) looks.add(look);
    else {
      watched.set(element, new Set([look]));
      sizes.observe(element);
    }
  }
  const first = new ResizeObserver(() => {
    first.disconnect();
    look();
  });
  first.observe(list);
  return () => {
    first.disconnect();
    for (const element of around) {
      const looks = watched.get(element)!;
      looks.delete(look);
      if (looks.size > 0) continue;
      watched.delete(element);
      sizes!.unobserve(element);
    }
  };
}
