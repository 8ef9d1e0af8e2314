import {
  type LinkContent,
  linkAround,
  linkIn,
  openUrl,
  updateLinkAtSelection,
} from '~/editor/commands/link_commands.ts';
import { caretIn } from '~/editor/core/caret.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { pathEquals } from '~/editor/core/path.ts';
import type { Selection } from '~/editor/core/selection.ts';
import { writeClipboard } from '~/platform/clipboard.ts';
import { ActionList, BottomSheetActionButton } from '~/ui_kit/action_sheet/action_list.tsx';
import { LinkEditSheet } from '~/ui_kit/action_sheet/link_edit_sheet.tsx';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { openTextSheet } from './open_text_sheet.tsx';

/** A link has one text, in one block. */
export function canHaveLink({ selection, document }: EditorState): boolean {
  const isInOneBlock = selection && pathEquals(selection.start.path, selection.end.path);
  return !!isInOneBlock && !!document.nodeAtPath(selection.start.path)?.delta;
}

/** Lets people make a link of what is selected, or change the one in which the caret stands. */
export function editLink(state: EditorState): void {
  const caret = caretIn(state);
  const selection = (caret && linkAround(caret.node, caret.offset)) ?? state.selection;
  if (selection) void openLinkSheet(state, selection);
}

/** Shows the words and the address of a link, and what can be done with it. */
export async function openLinkSheet(state: EditorState, selection: Selection): Promise<void> {
  const { text, href } = linkIn(state, selection);
  const edited = await openTextSheet<LinkContent>(
    state,
    (close) => (
      <LinkEditSheet
        text={text}
        href={href}
        onEdit={(newText, newHref) => close({ text: newText, href: newHref })}
      >
        {href && <LinkActions href={href} onCopied={close} onRemoved={() => close({ text, href: '' })} />}
      </LinkEditSheet>
    ),
    { selection, title: t('editor.editLink'), backgroundColor: 'var(--raised)' },
  );
  if (edited) updateLinkAtSelection(state, selection, edited);
}

interface LinkActionsProps {
  href: string;
  onCopied: () => void;
  onRemoved: () => void;
}

function LinkActions({ href, onCopied, onRemoved }: LinkActionsProps) {
  const copy = async () => {
    const isCopied = await writeClipboard({ text: href });
    showMessage(t(isCopied ? 'document.plugins.urlPreview.copiedToPasteBoard' : 'message.failed'));
    if (isCopied) onCopied();
  };
  return (
    <ActionList>
      <BottomSheetActionButton icon="16x/url" label={t('editor.openLink')} onTap={() => openUrl(href)} />
      <BottomSheetActionButton icon="16x/copy" label={t('editor.copyLink')} onTap={() => void copy()} />
      <BottomSheetActionButton
        icon="16x/m_delete"
        label={t('editor.removeLink')}
        isDangerous
        onTap={onRemoved}
      />
    </ActionList>
  );
}
