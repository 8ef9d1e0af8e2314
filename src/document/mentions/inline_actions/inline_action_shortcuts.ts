import { caretIn } from '~/editor/core/caret.ts';
import { isMultiline } from '~/editor/services/blocks/block_rules.ts';
import type { CharacterShortcutEvent } from '~/editor/services/keyboard/character_shortcut_event.ts';
import { softKeyboard } from '~/platform/soft_keyboard.ts';
import { blockSign, inlineActionsMenuKey } from './inline_actions_menu.ts';

/**
 * Opens the menu while the sign is typed as any letter, where the text before it is as it must be. On a phone's
 * keyboard signs are signs: there the sheet that adds blocks has mentions.
 */
const opensMenu = (key: string, sign: string, before: RegExp): CharacterShortcutEvent => ({
  key,
  character: sign.at(-1)!,
  handler: (state) => {
    const caret = caretIn(state);
    const text = caret?.node.delta?.toPlainText().slice(0, caret.offset);
    if (text === undefined || !before.test(text) || softKeyboard().height > 0) return false;
    // In code a slash is a mere slash.
    if (sign !== blockSign || !isMultiline(state, caret!.node)) {
      const start = text.length - sign.length + 1;
      state.services.get(inlineActionsMenuKey)?.open(caret!.node, start, sign);
    }
    return false;
  },
});

export const inlineActionShortcuts: readonly CharacterShortcutEvent[] = [
  opensMenu('Opens Inline Actions Menu', '@', /(?:^|[\s\p{Ps}\p{Pi}"'])$/u),
  opensMenu('show the inline page reference menu by [', '[[', /\[$/),
  opensMenu('show the inline page reference menu by +', '+', /^$/),
  opensMenu('show the slash menu', blockSign, /(?:^|\s)$/u),
];
