import { useEffect, useRef, useState } from 'react';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { RoundedTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { MobileSearchField } from '~/ui_kit/pickers/mobile_search_field.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './picture_search.module.css';

interface FoundPicture {
  readonly id: string;
  /** A small picture, to choose by. */
  readonly thumb: string;
  /** What stands below it. */
  readonly caption?: string;
  /** What a screen reader calls it, where nothing stands below it. */
  readonly label?: string;
  readonly take: () => void | Promise<void>;
}

interface PictureSearchProps {
  hintText: string;
  /** Whether there are pictures before somebody has said what to look for. */
  startsAtOnce?: boolean;
  /** Throws an error whose message says to the person what is wrong. */
  find: (words: string, signal: AbortSignal) => Promise<readonly FoundPicture[]>;
}

/** Pictures that fit some words, to choose one. */
export function PictureSearch({ hintText, startsAtOnce = false, find }: PictureSearchProps) {
  const [text, setText] = useState('');
  /** Each search is a new object, also for the same words. */
  const [wanted, setWanted] = useState(startsAtOnce ? { words: '' } : undefined);
  const search = () => {
    const words = text.trim();
    if (words || startsAtOnce) setWanted({ words });
  };
  return (
    <div className={css.panel}>
      <div className={css.bar}>
        <MobileSearchField text={text} hintText={hintText} onChanged={setText} onSubmitted={search} />
        <RoundedTextButton title={t('search.label')} height={42} radius={12} onPressed={search} />
      </div>
      {wanted && <Pictures wanted={wanted} find={find} onTryAgain={() => setWanted({ ...wanted })} />}
    </div>
  );
}

interface PicturesProps extends Pick<PictureSearchProps, 'find'> {
  wanted: { readonly words: string };
  onTryAgain: () => void;
}

/** What came of a search; a failure is a sentence. */
interface Outcome {
  readonly to: object;
  readonly pictures: readonly FoundPicture[];
  readonly failure?: string;
}

function Pictures({ wanted, find, onTryAgain }: PicturesProps) {
  const [outcome, setOutcome] = useState<Outcome>();
  /** The one that is being fetched for the person. */
  const [taken, setTaken] = useState<string>();
  const latest = useRef(find);
  useEffect(() => {
    const control = new AbortController();
    const show = (found: Omit<Outcome, 'to'>) =>
      !control.signal.aborted && setOutcome({ to: wanted, ...found });
    latest.current(wanted.words, control.signal).then(
      (pictures) => show({ pictures }),
      (error: Error) => show({ pictures: [], failure: error.message }),
    );
    return () => control.abort();
  }, [wanted]);

  if (outcome?.to !== wanted) return <Waiting />;
  const { pictures, failure } = outcome;
  if (pictures.length === 0) {
    return (
      <div className={css.none} role="status">
        {failure ?? t('document.imageBlock.unsplash.notFound')}
        <TapArea className={css.again} onTap={onTryAgain}>
          {t('button.tryAgain')}
        </TapArea>
      </div>
    );
  }
  const take = async (picture: FoundPicture) => {
    setTaken(picture.id);
    await picture.take();
    setTaken(undefined);
  };
  return (
    <div className={css.pictures} aria-busy={taken !== undefined}>
      {pictures.map((picture) => (
        <TapArea
          key={picture.id}
          shrinks
          label={picture.label}
          disabled={taken !== undefined}
          data-taken={picture.id === taken}
          onTap={() => void take(picture)}
        >
          <img src={picture.thumb} alt="" loading="lazy" referrerPolicy="no-referrer" draggable={false} />
          {picture.caption && (
            <StyledText fontSize={10} lineHeight={14} overflow="ellipsis" color="var(--text-2)">
              {picture.caption}
            </StyledText>
          )}
        </TapArea>
      ))}
    </div>
  );
}
