import { useEffect, useState } from 'react';
import { logError } from '~/bridge/log.ts';
import { loadPicture } from '~/platform/pictures/load_picture.ts';

/** An address that an `<img>` can show; null when there is nothing to show. */
type Shown = string | null;

interface OpenPicture {
  readonly shown: Promise<Shown>;
  users: number;
}

/** The pictures on the screen. One that shows in several places is read once. */
const open = new Map<string, OpenPicture>();

function acquire(source: string): OpenPicture {
  const picture = open.get(source) ?? {
    shown: loadPicture(source).then(
      (found) => (found instanceof Blob ? URL.createObjectURL(found) : (found ?? null)),
      (error) => {
        logError(error);
        return null;
      },
    ),
    users: 0,
  };
  picture.users++;
  open.set(source, picture);
  // What isn't there now may be there the next time.
  void picture.shown.then((shown) => shown === null && open.get(source) === picture && open.delete(source));
  return picture;
}

function release(source: string, picture: OpenPicture): void {
  picture.users--;
  // A block that moves is drawn anew, and takes its picture up again.
  setTimeout(async () => {
    if (picture.users > 0 || open.get(source) !== picture) return;
    open.delete(source);
    const shown = await picture.shown;
    if (shown?.startsWith('blob:')) URL.revokeObjectURL(shown);
  }, 1000);
}

/**
 * What shows the picture that a document names so; undefined until it has come. Without a name it waits. Each further
 * attempt looks for it anew.
 */
export function usePicture(source: string | undefined, attempt: number): Shown | undefined {
  const [found, setFound] = useState<{ source: string; attempt: number; shown: Shown }>();
  useEffect(() => {
    if (source === undefined) return;
    const picture = acquire(source);
    let isOver = false;
    void picture.shown.then((shown) => !isOver && setFound({ source, attempt, shown }));
    return () => {
      isOver = true;
      release(source, picture);
    };
  }, [source, attempt]);
  return found && found.source === source && found.attempt === attempt ? found.shown : undefined;
}
