/*
 * Draws the cover and icon above a page's text and the buttons that add, change or remove them.
 * The cover lives in the attributes of the document's root, while the icon belongs to the view,
 * with a copy in the document. Changes go through updateCover and updateIcon, and the header draws
 * what is then stored. Pictures may arrive later than the choice, so the cover has a state of
 * waiting for one.
 */
import { useEffect, useRef } from 'react';
import { attributeOf } from '~/editor/core/attributes.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { useNode } from '~/editor/services/blocks/use_node.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { useKeptFocus } from '~/ui_kit/elements/use_kept_focus.ts';
import { EmojiText } from '~/ui_kit/emoji/emoji_text.tsx';
import type { EmojiPickerResult } from '~/ui_kit/emoji/icon_picker.tsx';
import { type IconName, SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import type { AddedPicture } from '~/ui_kit/pictures/add_picture.ts';
import { addressOf } from '~/ui_kit/stack/address.ts';
import { pushForResult } from '~/ui_kit/stack/navigation.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { CoverView, storedTint } from '~/workspace/views/cover_view.tsx';
import { coverOf, type PageCover, rememberCover } from '~/workspace/views/page_cover.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import { viewEmoji } from '~/workspace/views/view_icon.tsx';
import { awaitPicture, useIsPictureComing } from '../../image_picker/coming_pictures.ts';
import { pickImage } from '../../image_picker/pick_image.tsx';
import { updateCover, updateIcon } from './change_header.ts';
import css from './document_header.module.css';

interface DocumentHeaderProps {
  state: EditorState;
  view: View;
  editable: boolean;
}

/** What makes a page one's own: its cover and its icon, above the first line. */
export function DocumentHeader({ state, view, editable }: DocumentHeaderProps) {
  const { root } = state.document;
  // Covers change by transactions on the root, not by React state, so the header has to follow
  // that node to be drawn again.
  useNode(root);
  // Computed anew at each render, which is why the effect below compares type and selection
  // instead of the object.
  const cover = coverOf(root.attributes);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is a new object each time.
  useEffect(() => rememberCover(view.id, cover), [view.id, cover?.type, cover?.selection]);
  // Stored data may hold a value of another kind here, so only a string counts as an icon.
  const stored = attributeOf(root.attributes, 'selected_icon');
  // The view's own icon wins, and the document's copy serves when the view has none. An empty text
  // means no icon.
  const icon = viewEmoji(view) ?? (typeof stored === 'string' ? stored : '');
  const pickIcon = async () => {
    // The picker offers removal only when there is an icon to remove.
    const picked = await pushForResult<EmojiPickerResult>(
      addressOf('/emoji_picker', icon ? { removable: 'yes' } : {}),
    );
    // Leaving the picker without a choice changes nothing. An empty text is a choice, too: it
    // takes the icon away.
    if (picked) await updateIcon(state, view.id, picked.text);
  };
  const header = useRef<HTMLDivElement>(null);
  // The buttons here vanish by being used: "add cover" goes as soon as there is a cover, and the
  // focus would go with it.
  useKeptFocus(header);
  // The row of buttons is there only while cover or icon is missing. With a cover and no icon it
  // offers just "add icon"; with both it is gone, and the icon is changed by a tap on it. A new
  // cover starts as a plain tint, which the cover's own button can then replace.
  return (
    <div
      ref={header}
      className={css.header}
      data-cover={!!cover}
      data-icon={!!icon}
      // A cover that is only a colour isn't printed.
      data-paper={(cover && cover.type !== 'color') || undefined}
    >
      {cover && <Cover state={state} cover={cover} editable={editable} />}
      {icon && (
        <TapArea
          className={css.icon}
          label={`${t('titleBar.pageIcon')} ${icon}`}
          disabled={!editable}
          onTap={() => void pickIcon()}
        >
          <EmojiText emoji={icon} size={60} />
        </TapArea>
      )}
      {editable && !(cover && icon) && (
        <div className={css.toolbar}>
          {!cover && (
            <HeaderButton
              icon="16x/image"
              label={t('document.plugins.cover.addCover')}
              onTap={() => updateCover(state, { type: 'color', selection: storedTint('tint1') })}
            />
          )}
          {icon ? (
            <HeaderButton
              icon="16x/emoji"
              label={t('document.plugins.cover.removeIcon')}
              onTap={() => void updateIcon(state, view.id, '')}
            />
          ) : (
            <HeaderButton
              icon="16x/emoji"
              label={t('document.plugins.cover.addIcon')}
              onTap={() => void pickIcon()}
            />
          )}
        </div>
      )}
    </div>
  );
}

/**
 * Adding and removing the icon share one place in the row, so the second tap of a double tap could
 * otherwise land on the opposite action.
 */
const HeaderButton = ({ icon, label, onTap }: { icon: IconName; label: string; onTap: () => void }) => (
  <TapArea className={css.button} takesDoubleTapAsOne onTap={onTap}>
    <SvgIcon icon={icon} size={18} />
    <StyledText overflow="ellipsis">{label}</StyledText>
  </TapArea>
);

interface CoverProps {
  state: EditorState;
  cover: PageCover;
  editable: boolean;
}

function Cover({ state, cover, editable }: CoverProps) {
  const title = t('document.plugins.cover.changeCover');
  const { root } = state.document;
  // Asks about the same root node that awaitPicture is given below, so the button knows of a
  // picture on its way.
  const isComing = useIsPictureComing(root);
  // The choice has three forms: a colour and a web address are stored at once, while a picked
  // picture is only a promise and is waited for. Without a choice the cover stays. The current
  // colour is handed over only if the cover is one, as a picture's selection is no colour.
  const change = async () => {
    const picked = await pickImage({
      title,
      withColors: true,
      color: cover.type === 'color' ? cover.selection : undefined,
    });
    if (picked?.kind === 'color') updateCover(state, { type: 'color', selection: picked.color });
    else if (picked?.kind === 'web') updateCover(state, { type: 'file', selection: picked.url });
    else if (picked) await awaitPicture(state, root, updateWhenRead(picked.arrival));
  };
  // Runs on until the picture is there, and stores its name. Web pictures are stored under the
  // same type, "file", but with their address. If nothing arrives, the old cover stays.
  const updateWhenRead = async (arrival: Promise<AddedPicture | undefined>) => {
    const picture = await arrival;
    if (picture) updateCover(state, { type: 'file', selection: picture.name });
  };
  // While a picture is coming, the change button is disabled and says so, which keeps a second
  // choice from racing the first. A cover that can't be loaded shows a placeholder, and its
  // buttons remain.
  return (
    <>
      <CoverView
        cover={cover}
        className={css.cover}
        missing={
          <span className={css.missing}>
            <SvgIcon icon="16x/image_placeholder" size={24} />
            {t('document.imageBlock.unableToLoadImage')}
          </span>
        }
      />
      {editable && (
        <div className={css.coverButtons}>
          <TapArea disabled={isComing} onTap={() => void change()}>
            {isComing ? t('editor.loading') : title}
          </TapArea>
          <TapArea label={t('document.plugins.cover.removeCover')} onTap={() => updateCover(state, null)}>
            <SvgIcon icon="16x/delete" size={20} />
          </TapArea>
        </div>
      )}
    </>
  );
}
