import type { SwipeAction } from '~/ui_kit/swipe/swipe_row.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { View } from '~/workspace/views/view_cache.ts';

/** What a swiped page offers. The favourite action adds or removes, as the page's own mark says. */
export type MobilePaneActionType = 'delete' | 'favorite' | 'more';

/** The actions behind a page's row, each with its colour. */
export const paneActions = (
  view: View,
  types: readonly MobilePaneActionType[],
  handlers: Readonly<Record<MobilePaneActionType, () => void>>,
): SwipeAction[] => types.map((type) => ({ ...looks[type](view), onTap: handlers[type] }));

type Look = Omit<SwipeAction, 'onTap'>;

const looks: Readonly<Record<MobilePaneActionType, (view: View) => Look>> = {
  delete: () => ({ icon: '16x/delete', iconSize: 30, label: t('button.delete'), color: '#f44336' }),
  favorite: ({ isFavorite }) =>
    isFavorite
      ? {
          icon: '32x/m_favorite_selected',
          iconSize: 32,
          label: t('button.removeFromFavorites'),
          color: '#ff9800',
        }
      : {
          icon: '32x/m_favorite_unselected',
          iconSize: 34,
          label: t('button.addToFavorites'),
          color: '#ff9800',
        },
  more: () => ({ icon: '16x/three-dots-vertical', iconSize: 28, label: t('button.more'), color: '#9e9e9e' }),
};
