/*
 * Measures its own width to tell how many emojis fit into a line, and turns a picked emoji or a
 * tap on the remove button into one kind of result. The picker isn't mounted until a width is
 * known, so it never draws with a made-up number of columns.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { RowButton } from '../elements/row_button.tsx';
import { StyledText } from '../elements/styled_text.tsx';
import { SvgIcon } from '../icons/svg_icon.tsx';
import { t } from '../translations/index.ts';
import { hasMouse } from '../wide/is_wide.ts';
import css from './emoji.module.css';
import { EmojiPickerView } from './emoji_picker_view.tsx';

/** A picked emoji, or `icon` with an empty text where the icon is taken away. */
export interface EmojiPickerResult {
  readonly kind: 'emoji' | 'icon';
  readonly text: string;
}

/**
 * The pixels counted for one column: a width of 390 gives 8 columns, since 9 would need 414. Below
 * 46 the division gives 0, which is raised to 1.
 */
const emojiWidth = 46;

interface IconPickerProps {
  /** Whether there is an icon that can be taken away. */
  canRemove: boolean;
  onSelected: (result: EmojiPickerResult) => void;
}

/** What the page for choosing an icon holds. */
export function IconPicker({ canRemove, onSelected }: IconPickerProps) {
  const place = useRef<HTMLDivElement>(null);
  // Zero stands for not measured yet, or for a place without any width.
  const [width, setWidth] = useState(0);
  useLayoutEffect(() => {
    // An observer also reports once when it begins to observe, so the first width comes this way
    // too and needs no reading of its own.
    const sizes = new ResizeObserver(() => setWidth(place.current?.clientWidth ?? 0));
    sizes.observe(place.current!);
    return () => sizes.disconnect();
  }, []);
  return (
    <div ref={place} className={css.iconPicker}>
      <div className={css.header}>
        <StyledText as="h2" fontWeight={500} className={css.tab}>
          {t('emoji.emojiTab')}
        </StyledText>
        {canRemove && <RemoveIconButton onTap={() => onSelected({ kind: 'icon', text: '' })} />}
      </div>
      {width > 0 && (
        <EmojiPickerView
          emojisPerLine={Math.max(1, Math.floor(width / emojiWidth))}
          autoFocus={hasMouse()}
          onSelected={(_, text) => onSelected({ kind: 'emoji', text })}
        />
      )}
    </div>
  );
}

const RemoveIconButton = ({ onTap }: { onTap: () => void }) => (
  <RowButton
    useIntrinsicWidth
    leftIcon={<SvgIcon icon="16x/delete" />}
    style={{ blockSize: 28 }}
    onTap={onTap}
  >
    <StyledText fontWeight={400}>{t('document.plugins.cover.removeIcon')}</StyledText>
  </RowButton>
);
