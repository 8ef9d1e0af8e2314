/*
 * Shows a block's emoji as a button that opens the emoji picker and hands the choice to its owner.
 * It changes nothing in the document itself, and is disabled where the editor isn't editable.
 */
import type { Node } from '~/editor/core/node.ts';
import { useEditorView } from '~/editor/services/editor_context.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { EmojiText } from '~/ui_kit/emoji/emoji_text.tsx';
import type { EmojiPickerResult } from '~/ui_kit/emoji/icon_picker.tsx';
import { addressOf } from '~/ui_kit/stack/address.ts';
import { pushForResult } from '~/ui_kit/stack/navigation.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { makeRoom } from '../../toolbar/open_text_sheet.tsx';
import css from './callout_block.module.css';

interface EmojiIconButtonProps {
  block: Node;
  emoji: string;
  onSelected: (emoji: string) => void;
}

/** The emoji of a block. A tap chooses another one. */
export function EmojiIconButton({ block, emoji, onSelected }: EmojiIconButtonProps) {
  const { state, editable } = useEditorView();
  const title = t('document.plugins.emoji');
  const pick = async () => {
    // What makeRoom returns must be called once the picker has closed, even if nothing was picked.
    // It runs before onSelected, so that the edit and its new caret come last.
    const comeBack = makeRoom(state, { block });
    const picked = await pushForResult<EmojiPickerResult>(addressOf('/emoji_picker', { title }));
    comeBack();
    if (picked) onSelected(picked.text);
  };
  return (
    <TapArea className={css.emoji} label={`${title} ${emoji}`} disabled={!editable} onTap={() => void pick()}>
      <EmojiText emoji={emoji} size={18} />
    </TapArea>
  );
}
