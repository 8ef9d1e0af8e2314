import type { ReactNode } from 'react';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import css from './fields.module.css';

/** Rows that belong together, below what they are about. */
export const Captioned = ({ title, children }: { title: string; children: ReactNode }) => (
  <section aria-label={title}>
    <StyledText as="h2" className={css.caption} fontSize={13} lineHeight={20} color="var(--text-2)">
      {title}
    </StyledText>
    {children}
  </section>
);
