import css from './emoji.module.css';

/** An emoji as text, in a font that has it in colour. */
export const EmojiText = ({ emoji, size }: { emoji: string; size: number }) => (
  <span className={css.text} style={{ fontSize: size }}>
    {emoji}
  </span>
);
