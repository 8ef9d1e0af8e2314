import { useEffect, useRef, useState } from 'react';
import { reopen, reopeningHelps } from '~/platform/reopening_helps.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ProblemButton } from '../problem/problem_page.tsx';

interface TryAgainButtonProps {
  label?: string;
  /** What else to do, when opening the page again would bring nothing new. */
  onTap: () => void;
}

/** In milliseconds. When the check takes longer, the button says so. */
const patience = 300;

/** For what a newer version may have mended: opens the page again if that helps, else tries again in it. */
export function TryAgainButton({ label = t('button.tryAgain'), onTap }: TryAgainButtonProps) {
  const [isSlow, setIsSlow] = useState(false);
  const look = useRef<AbortController>(undefined);
  useEffect(() => () => look.current?.abort(), []);
  const tryAgain = async () => {
    if (look.current) return;
    const { signal } = (look.current = new AbortController());
    const slow = setTimeout(setIsSlow, patience, true);
    const helps = await reopeningHelps();
    clearTimeout(slow);
    // Who has gone elsewhere meanwhile may be writing there.
    if (signal.aborted) return;
    look.current = undefined;
    setIsSlow(false);
    if (helps) reopen();
    else onTap();
  };
  return <ProblemButton label={isSlow ? t('start.looking') : label} onTap={tryAgain} />;
}
