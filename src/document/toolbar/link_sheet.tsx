import { logError } from '~/bridge/log.ts';
import {
  copyLink,
  type LinkContent,
  linkAround,
  linkIn,
  openUrl,
  updateLinkAtSelection,
} from '~/editor/commands/link_commands.ts';
import { canHaveLooks } from '~/editor/commands/text_formats.ts';
import { caretIn } from '~/editor/core/caret.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { pathEquals } from '~/editor/core/path.ts';
import type { Selection } from '~/editor/core/selection.ts';
import { CommandShortcutEvent } from '~/editor/services/keyboard/command_shortcut_event.ts';
import { ActionList, BottomSheetActionButton } from '~/ui_kit/action_sheet/action_list.tsx';
import { LinkEditSheet } from '~/ui_kit/action_sheet/link_edit_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { hasMouse } from '~/ui_kit/wide/is_wide.ts';
import { openTextSheet } from './open_text_sheet.tsx';

/** A link has one text, in one block. */
export function canHaveLink(state: EditorState): boolean {
  const { selection, document } = state;
  const isInOneBlock = selection && pathEquals(selection.start.path, selection.end.path);
  return !!isInOneBlock && !!document.nodeAtPath(selection.start.path)?.delta && canHaveLooks(state);
}

/** Lets people make a link of what is selected, or change the one in which the caret stands. */
export function editLink(state: EditorState): void {
  const caret = caretIn(state);
  const selection = (caret && linkAround(caret.node, caret.offset)) ?? state.selection;
  if (selection) void showLink(state, selection);
}

/** Handles Ctrl+K even where no link can be made: browsers would begin a search in their address bar. */
export const linkMenuCommand = new CommandShortcutEvent({
  key: 'link menu',
  command: 'ctrl+k',
  description: 'Convert to link',
  handler: (state) => {
    if (canHaveLink(state)) editLink(state);
    return 'handled';
  },
});

/** Shows where a link leads, and what can be done with it: beside its words where there is a mouse. */
export async function showLink(state: EditorState, selection: Selection): Promise<void> {
  // When the menu can't be loaded, the sheet takes its place, which is there already.
  const beside = hasMouse() ? await import('./wide/link_menu.tsx').catch(logError) : undefined;
  const ask = beside ? beside.openLinkMenu : openLinkSheet;
  const edited = await ask(state, selection, linkIn(state, selection));
  if (edited) updateLinkAtSelection(state, selection, edited);
}

const openLinkSheet = (state: EditorState, selection: Selection, { text, href }: LinkContent) =>
  openTextSheet<LinkContent>(
    state,
    (close) => (
      <LinkEditSheet
        text={text}
        href={href}
        onEdit={(newText, newHref) => close({ text: newText, href: newHref })}
      >
        {href
          ? (address) => (
              <LinkActions address={address} onCopied={close} onRemoved={() => close({ text, href: '' })} />
            )
          : undefined}
      </LinkEditSheet>
    ),
    { selection, title: t('editor.editLink'), backgroundColor: 'var(--raised)' },
  );

interface LinkActionsProps {
  address: string;
  onCopied: () => void;
  onRemoved: () => void;
}

function LinkActions({ address, onCopied, onRemoved }: LinkActionsProps) {
  const copy = async () => {
    if (await copyLink(address)) onCopied();
  };
  return (
    <ActionList>
      <BottomSheetActionButton
        icon="16x/url"
        label={t('editor.openLink')}
        onTap={address ? () => openUrl(address) : undefined}
      />
      <BottomSheetActionButton
        icon="16x/copy"
        label={t('editor.copyLink')}
        onTap={address ? () => void copy() : undefined}
      />
      <BottomSheetActionButton
        icon="16x/m_delete"
        label={t('editor.removeLink')}
        isDangerous
        onTap={onRemoved}
      />
    </ActionList>
  );
}
