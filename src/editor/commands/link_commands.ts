import { attributeOf } from '~/editor/core/attributes.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { pathEquals } from '~/editor/core/path.ts';
import { caretAt, isCollapsed, type Selection, selectionIn } from '~/editor/core/selection.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { isInsert, lengthOf } from '~/editor/core/text_operation.ts';
import { writeClipboard } from '~/platform/clipboard.ts';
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

/** Copies the address of a link, and says whether that went well. */
export async function copyLink(address: string): Promise<boolean> {
  const isCopied = await writeClipboard({ text: address });
  showMessage(t(isCopied ? 'document.plugins.urlPreview.copiedToPasteBoard' : 'message.failed'));
  return isCopied;
}

/** The words of a link and its address; an empty one for words that lead nowhere. */
export type LinkContent = { readonly text: string; readonly href: string };

/** What is selected in one block, and where it leads. */
export function linkIn(state: EditorState, selection: Selection): LinkContent {
  const href = getDeltaAttributeValueInSelection(state, 'href', selection);
  const text = selectedTexts(state, selection).map((selected) => selected.text.toPlainText());
  return { text: text.join(' '), href: typeof href === 'string' ? href : '' };
}

/** The whole link that the letter behind the offset belongs to; null for one that belongs to none. */
export function linkAround(node: Node, offset: number): Selection | null {
  let [start, end, address]: [number, number, unknown] = [0, 0, null];
  for (const part of node.delta ?? []) {
    const href = isInsert(part) ? attributeOf(part.attributes, 'href') : null;
    if (href !== address) {
      if (offset < end) break;
      [start, address] = [end, href];
    }
    end += lengthOf(part);
  }
  return typeof address === 'string' && offset < end ? selectionIn(node.path, start, end) : null;
}

/** Gives the selected words a link, or takes it away. The caret then stands behind them. */
export function updateLinkAtSelection(
  state: EditorState,
  selection: Selection,
  { text, href }: LinkContent,
): void {
  const { start, end } = normalized(state, selection);
  const node = state.getNodeAtPath(start.path);
  if (!node?.delta || !pathEquals(start.path, end.path)) return;
  const stretch = node.delta.slice(start.offset, end.offset);
  // A link without words couldn't be seen.
  const words = text.trim() ? text : href;
  const transaction = createTransaction(state);
  if (words !== stretch.toPlainText()) {
    const [first] = stretch;
    const looks = isInsert(first) ? first.attributes : undefined;
    transaction.replaceText(node, start.offset, end.offset - start.offset, words, looks);
  }
  transaction.formatText(node, start.offset, words.length, { href: href.trim() || null });
  transaction.afterSelection = caretAt(start.path, start.offset + words.length);
  state.apply(transaction);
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
    // A browser takes all further ones for advertisements, and says nothing.
    const [first, ...others] = addresses;
    const isOpened = first !== undefined && openUrl(first);
    if (isOpened && others.length > 0) showMessage(t('editor.onlyFirstLinkOpened'));
    return 'handled';
  },
});
