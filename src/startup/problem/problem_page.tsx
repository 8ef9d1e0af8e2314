import type { ReactNode } from 'react';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { RoundedTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import css from './problem_page.module.css';

interface ProblemPageProps {
  title: string;
  /** What happened, and what helps, in a sentence or two. */
  message: string;
  /** Buttons, the most helpful first. */
  children?: ReactNode;
}

/** Stands in the place of the whole app when it can't go on. */
export function ProblemPage({ title, message, children }: ProblemPageProps) {
  return (
    <main className={css.page}>
      <div role="alert" className={css.words}>
        <StyledText as="h1" fontSize={20} lineHeight={28} fontWeight={600} maxLines={Infinity}>
          {title}
        </StyledText>
        <StyledText as="p" fontSize={16} lineHeight={24} maxLines={Infinity} color="var(--text-2)">
          {message}
        </StyledText>
      </div>
      {children}
    </main>
  );
}

export function ProblemButton({ label, onTap }: { label: string; onTap: () => void }) {
  return <RoundedTextButton title={label} height={56} radius={8} onPressed={onTap} />;
}
