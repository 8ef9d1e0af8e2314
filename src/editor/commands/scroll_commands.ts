import { EditorServiceKeys } from '../services/editor_service_keys.ts';
import { CommandShortcutEvent } from '../services/keyboard/command_shortcut_event.ts';
import type { ScrollService } from '../services/scroll/scroll_service.ts';

/** Scrolls the text and leaves the caret where it is. */
const scrolling = (
  key: string,
  command: string,
  description: string,
  target: (scroll: ScrollService) => number,
) =>
  new CommandShortcutEvent({
    key,
    command,
    description,
    handler: ({ services }) => {
      const scroll = services.get(EditorServiceKeys.scrollService);
      if (!scroll?.onePageHeight) return 'ignored';
      scroll.animateTo(target(scroll));
      return 'handled';
    },
  });

export const scrollPageUpCommand = scrolling(
  'scroll one page up',
  'page up',
  'scroll page up',
  ({ dy, onePageHeight }) => Math.max(0, dy - onePageHeight),
);

export const scrollPageDownCommand = scrolling(
  'scroll one page down',
  'page down',
  'scroll page down',
  ({ dy, onePageHeight }) => Math.max(0, dy) + onePageHeight,
);
