import { type ReactNode, useRef, useState } from 'react';
import { classes } from '../elements/classes.ts';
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
  /** Stands there while the picture is on its way. */
  waiting?: ReactNode;
  /** Stands there when it can't be shown. */
  missing?: ReactNode;
}

/** Shows a picture, wherever it is from. It is read when it comes near the screen. */
export function Picture({
  source,
  label = '',
  className,
  ratio,
  waiting = null,
  missing = null,
}: PictureProps) {
  const place = useRef<HTMLSpanElement>(null);
  const shown = usePicture(source, place);
  const [failed, setFailed] = useState<string>();
  const [loaded, setLoaded] = useState<string>();
  const isMissing = shown === null || (shown !== undefined && failed === shown);
  const isWaiting = !isMissing && (shown === undefined || loaded !== shown);
  return (
    <span
      ref={place}
      className={classes(css.picture, className)}
      style={{ aspectRatio: isMissing ? undefined : ratio }}
    >
      {isMissing && missing}
      {isWaiting && waiting}
      {shown && !isMissing && (
        <img
          key={shown}
          src={shown}
          alt={label}
          // Nobody else needs to know where the app lives.
          referrerPolicy="no-referrer"
          decoding="async"
          draggable={false}
          hidden={isWaiting && waiting !== null}
          onLoad={() => setLoaded(shown)}
          onError={() => setFailed(shown)}
        />
      )}
    </span>
  );
}
