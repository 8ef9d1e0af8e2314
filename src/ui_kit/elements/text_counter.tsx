import css from './text_field.module.css';

/** How much of the room for letters is taken: " 3/50". */
export function TextCounter({ text, maxLength }: { text: string; maxLength: number }) {
  return (
    <span className={css.counter} aria-hidden>
      {` ${text.length}/${maxLength}`}
    </span>
  );
}
