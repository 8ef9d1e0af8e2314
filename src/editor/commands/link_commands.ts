import { attributeOf } from '~/editor/core/attributes.ts';
import { isCollapsed } from '~/editor/core/selection.ts';
import { isInsert } from '~/editor/core/text_operation.ts';
import { openLink, toOpenableAddress } from '~/platform/links.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { CommandShortcutEvent } from '../services/keyboard/command_shortcut_event.ts';
import { allSatisfyInSelection, getDeltaAttributeValueInSelection, selectedTexts } from './text_formats.ts';

/** Opens the address of a link in the text, and says so when it isn't one. Whether anything was opened. */
export function openUrl(address: string): boolean {
  if (!toOpenableAddress(address)) showMessage(t('editor.incorrectLink'));
  return openLink(address);
}

export const openInlineLinkCommand = new CommandShortcutEvent({
  key: 'open inline link',
  command: 'alt+enter',
  description: 'open link',
  handler: (state) => {
    const { selection } = state;
    if (!selection || isCollapsed(selection)) return 'ignored';
    const isLink = allSatisfyInSelection(state, selection, (text) =>
      text.everyInsertAttributes((attributes) => attributeOf(attributes, 'href') !== null),
    );
    const address = isLink && getDeltaAttributeValueInSelection(state, 'href');
    if (typeof address === 'string') openUrl(address);
    return 'handled';
  },
});

export const openLinksCommand = new CommandShortcutEvent({
  key: 'open links',
  command: 'alt+shift+enter',
  description: 'open links',
  handler: (state) => {
    const { selection } = state;
    if (!selection || isCollapsed(selection)) return 'ignored';
    const addresses = new Set<string>();
    for (const { node } of selectedTexts(state)) {
      for (const part of node.delta!) {
        const address = isInsert(part) ? attributeOf(part.attributes, 'href') : null;
        if (typeof address === 'string') addresses.add(address);
      }
    }
    for (const address of addresses) openUrl(address);
    return 'handled';
  },
});
