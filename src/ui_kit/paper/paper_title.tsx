import css from './paper.module.css';
import { useIsPrinting } from './use_is_printing.ts';

interface PaperTitleProps {
  /** Without one, paper begins with the text. */
  readonly name: string;
  readonly emoji?: string | undefined;
}

/** What a printed page begins with. On the screen it stands in the bar above. */
export const PaperTitle = ({ name, emoji }: PaperTitleProps) =>
  useIsPrinting() &&
  name && (
    <h1 className={css.title} data-paper>
      {emoji && <span className={css.emoji}>{emoji}</span>} {name}
    </h1>
  );
