/**
 * Brings what a sheet is about into the upper third of the screen, which sheets leave free. Its scroller needs room for
 * that below its end.
 */
export function showAboveSheet(thing: Element): void {
  if (thing.getBoundingClientRect().bottom > window.innerHeight / 3) {
    thing.scrollIntoView({ block: 'start', inline: 'nearest' });
  }
}
