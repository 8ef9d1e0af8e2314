/**
 * Brings what a sheet is about into the room above it: the upper third of the screen, which is left free also by one
 * that stands on a keyboard, or else as much as `free` says. Its scroller needs room for that below its end.
 */
export function showAboveSheet(thing: Element, free = window.innerHeight / 3): void {
  if (thing.getBoundingClientRect().bottom > free) {
    thing.scrollIntoView({ block: 'start', inline: 'nearest' });
  }
}
