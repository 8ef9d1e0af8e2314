import type { ReactNode } from 'react';
import css from './gallery.module.css';

/** One element of the gallery, in one or several states, with its name above. */
export function Sample({ name, children }: { name: string; children: ReactNode }) {
  return (
    <figure className={css.sample}>
      <figcaption>{name}</figcaption>
      <div className={css.things}>{children}</div>
    </figure>
  );
}
