/*
 * Opens an emoji picker beside the caret from a key press and inserts what is chosen. The popup,
 * once mounted, puts an opening function into the editor's services, and the command finds it
 * there by its key. Choosing an emoji only notes it and closes the popover; the insertion happens
 * as the popover closes.
 */
import { useEffect, useRef, useState } from 'react';
import { ServiceKey } from '~/base/services.ts';
import { insertTextAtCaret } from '~/editor/commands/insert_text.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import { CommandShortcutEvent } from '~/editor/services/keyboard/command_shortcut_event.ts';
import { EmojiPickerView } from '~/ui_kit/emoji/emoji_picker_view.tsx';
import { Popover } from '~/ui_kit/popover/popover.tsx';
import { PopoverController } from '~/ui_kit/popover/popover_controller.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { makeRoom } from './open_text_sheet.tsx';

/** Opens the emojis beside a place in the window. */
const emojiPickerKey = new ServiceKey<(place: DOMRect) => void>('the emoji picker');

/** For people who write on real keys: a phone's keyboard brings emojis of its own. */
export const showEmojiPickerCommand = new CommandShortcutEvent({
  key: 'Ctrl + Alt + E to show emoji picker',
  command: 'ctrl+alt+e',
  description: 'Show an emoji picker',
  handler: ({ selection, services }) => {
    const show = services.get(emojiPickerKey);
    const [place] = (selection && services.get(EditorServiceKeys.geometry)?.selectionRects(selection)) ?? [];
    // Without a mounted popup, a selection or a rectangle for it, the keys are left to others.
    if (!show || !place) return 'ignored';
    show(place);
    return 'handled';
  },
});

/**
 * Used for the popover and for working out its place, so the two agree.
 */
const size = { inlineSize: 360, blockSize: 380 };
/** From the caret. */
const distance = 10;

export function EmojiPickerPopup({ state }: { state: EditorState }) {
  const [controller] = useState(() => new PopoverController());
  /** Where the picker's upper left corner goes. */
  const corner = useRef<HTMLSpanElement>(null);
  const comeBack = useRef<() => void>(undefined);
  const chosen = useRef('');
  useEffect(
    () =>
      state.services.put(emojiPickerKey, ({ right, top, bottom }) => {
        const below = bottom + distance;
        const above = top - distance - size.blockSize;
        // In a window 800px high, a caret from 280 to 300 gives 310, since 310 + 380 fits. One
        // from 580 to 600 would need 990, so the picker goes above, to 580 - 10 - 380 = 190.
        const place = below + size.blockSize <= window.innerHeight ? below : above;
        corner.current!.style.cssText = `position: fixed; left: ${right + distance}px; top: ${place}px`;
        comeBack.current = makeRoom(state);
        controller.show();
      }),
    [state, controller],
  );
  return (
    <Popover
      trigger="none"
      controller={controller}
      label={t('document.plugins.emoji')}
      surface={{ ...size, padding: 4 }}
      onClose={() => {
        // Ends what `makeRoom` began before the emoji goes in at the caret. Closing without a
        // choice inserts nothing, and clearing the choice keeps the next closing from inserting it
        // again.
        comeBack.current?.();
        if (chosen.current) insertTextAtCaret(state, chosen.current);
        chosen.current = '';
      }}
      popupBuilder={() => (
        <EmojiPickerView
          emojisPerLine={9}
          onSelected={(_, emoji) => {
            chosen.current = emoji;
            controller.close();
          }}
        />
      )}
    >
      <span ref={corner} />
    </Popover>
  );
}
