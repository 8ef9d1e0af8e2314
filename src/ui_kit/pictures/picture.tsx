import { type ReactNode, useEffect, useRef, useState } from 'react';
import { animate } from '~/platform/animate.ts';
import { longestUncounted } from '~/platform/pictures/picture_limits.ts';
import { classes } from '../elements/classes.ts';
import { useIsNear } from '../elements/use_is_near.ts';
import { useWhenOnlineAgain } from '../elements/use_when_online_again.ts';
import { useIsDue } from '../paper/use_is_due.ts';
import css from './picture.module.css';
import { usePicture } from './use_picture.ts';

interface PictureProps {
  /** As documents name it: one of the app's own pictures, or an address of the web. Without one it's on its way. */
  source: string | undefined;
  /** What a screen reader says of it. Without one it's a decoration. */
  label?: string;
  /** Gives it its size and corners; the picture fills them. Without a height it has its own. */
  className?: string | undefined;
  /** Its width by its height, where that's known: nothing around it moves when it comes. */
  ratio?: number | undefined;
  /** Fills its place when it takes long to come. */
  waiting?: ReactNode;
  /** Stands there when it can't be shown. */
  missing?: ReactNode;
  /** Whether it belongs to a text that is printed as a whole: then it is also loaded when it is far from the screen. */
  isPrinted?: boolean;
  onShown?: (() => void) | undefined;
}

/** Shows a picture, wherever it is from. It is read when it comes near the screen. */
export function Picture({
  source,
  label = '',
  className,
  ratio,
  waiting = null,
  missing = null,
  isPrinted = false,
  onShown,
}: PictureProps) {
  const place = useRef<HTMLSpanElement>(null);
  const isSeen = useIsNear(place);
  const isNear = useIsDue(isPrinted && !isSeen) || isSeen;
  const [attempt, setAttempt] = useState(1);
  const shown = usePicture(isNear ? source : undefined, attempt);
  const [failed, setFailed] = useState<string>();
  const [loaded, setLoaded] = useState<string>();
  const isMissing = shown === null || (shown !== undefined && failed === shown);
  const isComing = !isMissing && (shown === undefined || loaded !== shown);
  const isSlow = useIsLong(isComing && isNear);
  useEffect(() => {
    if (!isComing || !shown?.startsWith('http')) return;
    // What the browser loads by itself may never end, and goes on loading until it has no address any more.
    const giveUp = () => {
      place.current?.querySelector('img')?.removeAttribute('src');
      setFailed(shown);
    };
    const timer = setTimeout(giveUp, longestUncounted());
    return () => clearTimeout(timer);
  }, [isComing, shown]);
  useWhenOnlineAgain(isMissing, () => {
    setFailed(undefined);
    setAttempt(attempt + 1);
  });
  const show = (image: HTMLImageElement, address: string) => {
    onShown?.();
    if (!isSlow) return setLoaded(address);
    // One that people have waited for comes softly, over the sign of waiting.
    const coming = animate(image, { opacity: [0, 1] }, { duration: 500, easing: 'ease-in' });
    coming.onfinish = () => setLoaded(address);
  };
  return (
    <span
      ref={place}
      className={classes(css.picture, className)}
      style={{ aspectRatio: isMissing ? undefined : ratio }}
      data-coming={isComing || undefined}
    >
      {isMissing && missing}
      {isSlow && waiting && <span className={css.waiting}>{waiting}</span>}
      {shown && !isMissing && (
        <img
          key={shown}
          src={shown}
          alt={label}
          // Nobody else needs to know where the app lives.
          referrerPolicy="no-referrer"
          decoding="async"
          draggable={false}
          onLoad={({ currentTarget }) => show(currentTarget, shown)}
          onError={() => setFailed(shown)}
        />
      )}
    </span>
  );
}

/** Whether something has gone on for longer than a moment. Most pictures are there before anybody could wonder. */
function useIsLong(goesOn: boolean): boolean {
  const [isLong, setLong] = useState(false);
  useEffect(() => {
    if (!goesOn) return;
    const timer = setTimeout(() => setLong(true), 300);
    return () => {
      clearTimeout(timer);
      setLong(false);
    };
  }, [goesOn]);
  return goesOn && isLong;
}
