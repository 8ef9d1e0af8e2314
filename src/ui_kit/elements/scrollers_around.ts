/** All elements that can scroll an element out of sight, the nearest first. */
export function scrollersAround(element: HTMLElement): HTMLElement[] {
  const scrollers: HTMLElement[] = [];
  for (let around = element.parentElement; around; around = around.parentElement) {
    const { overflowX, overflowY } = getComputedStyle(around);
    if (/auto|scroll/.test(overflowX + overflowY)) scrollers.push(around);
  }
  return scrollers;
}
