import { type ReactNode, useEffect, useRef } from 'react';
import { useKeyboardInset } from '~/ui_kit/sheet/keyboard_inset.ts';
import css from './fields.module.css';

/** A page about a field. The keyboard hides nothing of it that is written in. */
export function FieldPage({ bar, children }: { bar: ReactNode; children: ReactNode }) {
  const body = useRef<HTMLDivElement>(null);
  const covered = useKeyboardInset();
  useEffect(() => {
    if (covered) body.current?.querySelector('input:focus')?.scrollIntoView({ block: 'nearest' });
  }, [covered]);
  return (
    <main className={css.page} style={{ insetBlockEnd: covered }}>
      {bar}
      <div ref={body} className={css.body}>
        {children}
      </div>
    </main>
  );
}
