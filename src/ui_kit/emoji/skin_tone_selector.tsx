/*
 * Shows the current skin tone as a hand, which opens a popover with one hand for each tone. The
 * tone on show belongs to the caller, who passes it in and hears of changes; this module only
 * remembers the last choice for pickers that are mounted later.
 */
import { useState } from 'react';
import { TapArea } from '../elements/tap_area.tsx';
import { Popover } from '../popover/popover.tsx';
import { PopoverController } from '../popover/popover_controller.ts';
import { t } from '../translations/index.ts';
import css from './emoji.module.css';
import { type EmojiSkinTone, skinTones } from './emoji_data.ts';
import { EmojiText } from './emoji_text.tsx';

/**
 * Typed by the tones, so a new tone without a hand doesn't compile.
 */
const hands: Record<EmojiSkinTone, string> = {
  none: '✋',
  light: '✋🏻',
  mediumLight: '✋🏼',
  medium: '✋🏽',
  mediumDark: '✋🏾',
  dark: '✋🏿',
};

/** Kept until the app starts again. */
let lastSkinTone: EmojiSkinTone = 'none';
export const lastChosenSkinTone = (): EmojiSkinTone => lastSkinTone;

interface SkinToneSelectorProps {
  skinTone: EmojiSkinTone;
  onSkinToneChanged: (tone: EmojiSkinTone) => void;
}

export function SkinToneSelector({ skinTone, onSkinToneChanged }: SkinToneSelectorProps) {
  // Made once and kept in the state: `choose` must close the same controller that the popover was
  // given, at whatever draw it was made.
  const [controller] = useState(() => new PopoverController());
  const choose = (tone: EmojiSkinTone) => {
    // Changing this variable draws nothing anew; what is on show changes through the caller's
    // callback.
    lastSkinTone = tone;
    onSkinToneChanged(tone);
    controller.close();
  };
  return (
    <Popover
      controller={controller}
      clickHandler="gestureDetector"
      direction="bottomWithCenterAligned"
      surface={{ maxInlineSize: 240, maxBlockSize: 600, padding: '6px 8px' }}
      label={t('emoji.selectSkinTone')}
      popupBuilder={() => (
        <div className={css.tones}>
          {skinTones.map((tone) => (
            <TapArea
              key={tone}
              className={css.tool}
              aria-pressed={tone === skinTone}
              onTap={() => choose(tone)}
            >
              <EmojiText emoji={hands[tone]} size={22} />
            </TapArea>
          ))}
        </div>
      )}
    >
      <TapArea className={css.tool} label={t('emoji.selectSkinTone')}>
        <EmojiText emoji={hands[skinTone]} size={22} />
      </TapArea>
    </Popover>
  );
}
