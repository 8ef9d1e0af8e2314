import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import type { EmojiPickerResult } from '~/ui_kit/emoji/icon_picker.tsx';
import { addressOf } from '~/ui_kit/stack/address.ts';
import { pushForResult } from '~/ui_kit/stack/navigation.ts';
import { t } from '~/ui_kit/translations/index.ts';
import css from './home.module.css';

interface UserAvatarProps {
  /** An emoji, the code of one, or nothing. */
  icon: string;
  onPicked: (icon: string) => void;
}

/** The person's own picture. A tap chooses another one. */
export function UserAvatar({ icon, onPicked }: UserAvatarProps) {
  const pick = async () => {
    const picked = await pushForResult<EmojiPickerResult>(
      addressOf('/emoji_picker', { title: t('titleBar.userIcon'), ...(icon && { removable: 'yes' }) }),
    );
    if (picked) onPicked(picked.text);
  };
  return (
    <TapArea className={css.avatar} label={t('titleBar.userIcon')} shrinks onTap={pick}>
      {avatarEmoji(icon)}
    </TapArea>
  );
}

/** Some accounts name their picture by its code points, such as "1F9DD-200D-2642-FE0F". */
export function avatarEmoji(icon: string): string {
  if (!/^1F[\dA-F]{3}(-[\dA-F]{4,5})*$/.test(icon)) return icon || '🐻';
  return String.fromCodePoint(...icon.split('-').map((code) => Number.parseInt(code, 16)));
}
