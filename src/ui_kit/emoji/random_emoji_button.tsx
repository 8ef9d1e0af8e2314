/*
 * Draws an id by chance from the loaded emojis and reports it with its text, through the same
 * callback that a tap on an emoji uses.
 */
import { HoverIconButton } from '../elements/icon_buttons.tsx';
import { SvgIcon } from '../icons/svg_icon.tsx';
import { t } from '../translations/index.ts';
import { type EmojiData, emojiForId, randomEmoji } from './emoji_data.ts';

interface RandomEmojiButtonProps {
  data: EmojiData;
  onSelected: (id: string, emoji: string) => void;
}

/** Leaves the choice to chance. */
export function RandomEmojiButton({ data, onSelected }: RandomEmojiButtonProps) {
  const pick = () => {
    // A category is drawn first and then one of its emojis, so those in small categories come up
    // more often.
    const id = randomEmoji(data);
    onSelected(id, emojiForId(data, id));
  };
  return (
    <HoverIconButton
      icon={<SvgIcon icon="16x/shuffle" size={18} />}
      tooltipText={t('emoji.random')}
      width={30}
      iconPadding={6}
      onPressed={pick}
    />
  );
}
