/*
 * Feeds the picture search from the photo service: words go out, photos come back as small
 * pictures with a caption, and a tap hands on the address of the larger one.
 */
import { logError } from '~/bridge/log.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { PictureSearch } from './picture_search.tsx';
import { requestRandomPhotos } from './stock_photo_client.ts';

/** Shows photos that anybody may use, by chance or by a word. */
export function StockPhotoPanel({ onPicked }: { onPicked: (url: string) => void }) {
  const find = async (words: string) => {
    const photos = await requestRandomPhotos(words).catch((error) => {
      logError(error);
      // The search shows this message as it stands, so it must be a translated sentence; the real
      // error goes to the log.
      throw new Error(t('document.imageBlock.unsplash.failed'));
    });
    return photos.map(({ id, thumb, regular, author }) => ({
      id,
      thumb,
      caption: t('document.imageBlock.unsplash.by', { name: author }),
      take: () => onPicked(regular),
    }));
  };
  return <PictureSearch hintText={t('document.imageBlock.searchForAnImage')} startsAtOnce find={find} />;
}
