import { type ReactNode, useRef } from 'react';
import { usePageAboveKeyboard } from '~/ui_kit/sheet/keyboard_inset.ts';
import css from './fields.module.css';

/** A page about a field. The keyboard hides nothing of it that is written in. */
export function FieldPage({ bar, children }: { bar: ReactNode; children: ReactNode }) {
  const page = useRef<HTMLElement>(null);
  return (
    <main ref={page} className={css.page} style={{ insetBlockEnd: usePageAboveKeyboard(page) }}>
      {bar}
      <div className={css.body}>{children}</div>
    </main>
  );
}
