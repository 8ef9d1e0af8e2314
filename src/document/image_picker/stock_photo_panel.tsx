import { useEffect, useState } from 'react';
import { logError } from '~/bridge/log.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { RoundedTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { MobileSearchField } from '~/ui_kit/pickers/mobile_search_field.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { requestRandomPhotos, type StockPhoto } from './stock_photo_client.ts';
import css from './stock_photo_panel.module.css';

/** Shows photos that anybody may use, by chance or by a word. */
export function StockPhotoPanel({ onPicked }: { onPicked: (url: string) => void }) {
  const [text, setText] = useState('');
  /** Each search is a new object, also for the same words. */
  const [wanted, setWanted] = useState({ query: '' });
  const search = () => setWanted({ query: text.trim() });
  return (
    <div className={css.panel}>
      <div className={css.bar}>
        <MobileSearchField
          text={text}
          hintText={t('document.imageBlock.searchForAnImage')}
          onChanged={setText}
          onSubmitted={search}
        />
        <RoundedTextButton title={t('search.label')} height={42} radius={12} onPressed={search} />
      </div>
      <Photos wanted={wanted} onTryAgain={() => setWanted({ ...wanted })} onPicked={onPicked} />
    </div>
  );
}

interface PhotosProps {
  wanted: { readonly query: string };
  onTryAgain: () => void;
  onPicked: (url: string) => void;
}

function Photos({ wanted, onTryAgain, onPicked }: PhotosProps) {
  const [answer, setAnswer] = useState<{ to: object; photos: readonly StockPhoto[] | 'failed' }>();
  useEffect(() => {
    let isOver = false;
    const show = (photos: readonly StockPhoto[] | 'failed') => !isOver && setAnswer({ to: wanted, photos });
    requestRandomPhotos(wanted.query).then(show, (error) => {
      logError(error);
      show('failed');
    });
    return () => {
      isOver = true;
    };
  }, [wanted]);

  if (answer?.to !== wanted) return <Waiting />;
  const { photos } = answer;
  if (photos === 'failed' || photos.length === 0) {
    return (
      <div className={css.none} role="status">
        {t(`document.imageBlock.unsplash.${photos === 'failed' ? 'failed' : 'notFound'}`)}
        <TapArea className={css.again} onTap={onTryAgain}>
          {t('button.tryAgain')}
        </TapArea>
      </div>
    );
  }
  return (
    <div className={css.photos}>
      {photos.map(({ id, thumb, regular, author }) => (
        <TapArea key={id} shrinks onTap={() => onPicked(regular)}>
          <img src={thumb} alt="" loading="lazy" referrerPolicy="no-referrer" draggable={false} />
          <StyledText fontSize={10} lineHeight={14} overflow="ellipsis" color="var(--text-2)">
            {t('document.imageBlock.unsplash.by', { name: author })}
          </StyledText>
        </TapArea>
      ))}
    </div>
  );
}
