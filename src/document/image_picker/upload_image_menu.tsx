/*
 * Draws the inside of the sheet in which people choose a picture: a row of tabs and, below it, the
 * panel of the selected one. Whichever tab it is, the choice leaves through the same onPicked, as
 * a web address, a stored colour, or a promise of a picture that the app keeps itself. The menu
 * holds only the index of the selected tab, and each panel keeps its own input.
 */
import { type KeyboardEvent, type ReactNode, useId, useLayoutEffect, useRef, useState } from 'react';
import { animate } from '~/platform/animate.ts';
import { choosePictureFile } from '~/platform/pictures/choose_picture_file.ts';
import { typedPictureAddress } from '~/platform/pictures/load_picture.ts';
import { isReversed } from '~/ui_kit/elements/is_reversed.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { StyledTextField } from '~/ui_kit/elements/styled_text_field.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { RoundedTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { ChoiceGroup } from '~/ui_kit/option_tile/choice_group.tsx';
import { addChosenPicture } from '~/ui_kit/pictures/add_picture.ts';
import { nuvexTints, tintColor, tintName } from '~/ui_kit/theme/nuvex_tint.ts';
import { type TextKey, t } from '~/ui_kit/translations/index.ts';
import { storedTint } from '~/workspace/views/cover_view.tsx';
import { MadePicturesPanel, pictureServices } from '../ai/made_pictures_panel.tsx';
import type { PickedImage } from './pick_image.tsx';
import { hasStockPhotos } from './stock_photo_client.ts';
import { StockPhotoPanel } from './stock_photo_panel.tsx';
import css from './upload_image_menu.module.css';

/**
 * Handed to whichever tab is drawn; only the colours look at the chosen colour.
 */
interface TabProps {
  /** The colour that is chosen already. */
  color?: string | undefined;
  onPicked: (image: PickedImage) => void;
}

/**
 * The label is also the React key of the tab, so no two tabs in one menu may share it.
 */
interface Tab {
  readonly label: TextKey;
  readonly draw: (props: TabProps) => ReactNode;
}

/**
 * Kept apart from the sources, because it is offered only where the caller asks for colours.
 */
const colors: Tab = { label: 'document.plugins.cover.colors', draw: (props) => <ColorTab {...props} /> };

/** Where a picture can come from. */
const sources: readonly Tab[] = [
  { label: 'document.imageBlock.upload.label', draw: (props) => <UploadTab {...props} /> },
  { label: 'document.imageBlock.embedLink.label', draw: (props) => <LinkTab {...props} /> },
  ...(hasStockPhotos
    ? [
        {
          label: 'document.imageBlock.unsplash.label',
          draw: ({ onPicked }: TabProps) => (
            <StockPhotoPanel onPicked={(url) => onPicked({ kind: 'web', url })} />
          ),
        } as const,
      ]
    : []),
  ...pictureServices.map((service) => ({
    label: service.label,
    // The panel hands over a promise, so the choice can be passed on before the picture has
    // arrived.
    draw: ({ onPicked }: TabProps) => (
      <MadePicturesPanel service={service} onPicked={(arrival) => onPicked({ kind: 'own', arrival })} />
    ),
  })),
];

/** What the sheet for a picture holds: a tab for each source. It is as high as the one that shows. */
export function UploadImageMenu({ withColors, ...picker }: TabProps & { withColors: boolean }) {
  // Colours go in front when they are offered, so index 0, which is selected at first, means them
  // there and the upload elsewhere.
  const tabs = withColors ? [colors, ...sources] : sources;
  const [selected, select] = useState(0);
  const body = useRef<HTMLDivElement>(null);
  const id = useId();
  useHeightInMotion(body, selected);
  const tabList = useRef<HTMLDivElement>(null);
  const choose = (index: number) => {
    select(index);
    // In an enlarged page they have no room beside each other.
    tabList.current!.children[index]!.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  };

  // Arrow keys move through the tabs and select at once. Only the selected tab has a tabIndex of
  // 0, so focus has to move along with the selection.
  const walk = (event: KeyboardEvent) => {
    const by = { ArrowRight: 1, ArrowLeft: -1 }[event.key];
    if (!by) return;
    // Wraps round at both ends: with three tabs, left from the first gives (0 - 1 + 3) % 3 = 2,
    // the last. Adding the length keeps the remainder from being negative. Where the layout is
    // reversed, the arrows swap, so that each still moves the way it points.
    const next = (selected + (isReversed() ? -by : by) + tabs.length) % tabs.length;
    select(next);
    // Relies on the tabs being the direct children of the list, in the order of the array.
    (event.currentTarget.children[next] as HTMLElement).focus();
  };
  return (
    <>
      <div ref={tabList} className={css.tabs} role="tablist" onKeyDown={walk}>
        {tabs.map(({ label }, index) => (
          <TapArea
            key={label}
            className={css.tab}
            role="tab"
            aria-selected={index === selected}
            aria-controls={id}
            tabIndex={index === selected ? 0 : -1}
            onTap={() => choose(index)}
          >
            {t(label)}
          </TapArea>
        ))}
      </div>
      <div ref={body} id={id} className={css.body} role="tabpanel" aria-label={t(tabs[selected]!.label)}>
        {tabs[selected]!.draw(picker)}
      </div>
    </>
  );
}

/** Lets the sheet grow and shrink from one tab's height to the next. */
function useHeightInMotion(body: { readonly current: HTMLElement | null }, selected: number): void {
  // The height measured when a tab was last shown; undefined until the first layout, which
  // therefore has nothing to move from.
  const last = useRef<{ selected: number; height: number }>(undefined);
  // A layout effect, so that the new height is measured and the motion begun before the browser
  // paints; otherwise the sheet would jump to its new height first.
  useLayoutEffect(() => {
    const height = body.current!.offsetHeight;
    const before = last.current;
    // Noted before the early return, so that the next change has a height to start from even if
    // this one isn't animated.
    last.current = { selected, height };
    if (!before || matchMedia('(prefers-reduced-motion: reduce)').matches) return;
    // From 120 to 300 pixels, for instance, this gives two keyframes, "120px" and "300px". No
    // fixed height is set on the element itself.
    const heights = [before.height, height].map((blockSize) => ({ blockSize: `${blockSize}px` }));
    animate(body.current!, heights, { duration: 200, easing: 'cubic-bezier(0.2, 0, 0, 1)' });
  }, [body, selected]);
}

/**
 * Compares and hands on tints in their stored form, the one in which the chosen colour comes in.
 * Without a chosen colour no tint is checked.
 */
const ColorTab = ({ color, onPicked }: TabProps) => (
  <ChoiceGroup className={css.colors} label={t('document.plugins.cover.colors')}>
    {nuvexTints.map((tint) => (
      <TapArea
        key={tint}
        role="radio"
        aria-checked={storedTint(tint) === color}
        label={tintName(tint)}
        data-sample
        style={{ background: tintColor(tint) }}
        onTap={() => onPicked({ kind: 'color', color: storedTint(tint) })}
      >
        {storedTint(tint) === color && <SvgIcon icon="16x/m_blue_check" size={20} keepColors />}
      </TapArea>
    ))}
  </ChoiceGroup>
);

function UploadTab({ onPicked }: TabProps) {
  // Without a file nothing is picked and the sheet stays. With one, the promise is handed on
  // without waiting for it, so the sheet needn't stay open while the picture is read.
  const choose = async () => {
    const file = await choosePictureFile();
    if (file) onPicked({ kind: 'own', arrival: addChosenPicture(file) });
  };
  return (
    <div className={css.form}>
      <RoundedTextButton
        title={t('document.imageBlock.upload.placeholder')}
        height={44}
        radius={12}
        onPressed={() => void choose()}
      />
      <StyledText fontSize={12} color="var(--text-2)" textAlign="center" maxLines={2}>
        {t('document.imageBlock.maximumImageSize')}
      </StyledText>
    </div>
  );
}

function LinkTab({ onPicked }: TabProps) {
  const [text, setText] = useState('');
  const [isWrong, setWrong] = useState(false);
  const wrong = t('document.imageBlock.error.invalidImage');
  // Both the button and the keyboard's done key end here. Text that yields no address shows the
  // error and leaves the sheet open for another try.
  const embed = () => {
    const url = typedPictureAddress(text);
    setWrong(!url);
    if (url) onPicked({ kind: 'web', url });
  };
  return (
    <div className={css.form}>
      <StyledTextField
        text={text}
        hintText={t('document.imageBlock.embedLink.placeholder')}
        errorText={isWrong ? wrong : ''}
        inputMode="url"
        textInputAction="done"
        height={44}
        autoFocus
        onChanged={(next) => {
          setText(next);
          // The error belongs to the text that was submitted, so it goes with the next keystroke.
          setWrong(false);
        }}
        onSubmitted={embed}
      />
      <div role="alert">
        {isWrong && (
          <StyledText fontSize={12} color="var(--danger)">
            {wrong}
          </StyledText>
        )}
      </div>
      <RoundedTextButton title={t('button.add')} height={44} radius={12} onPressed={embed} />
    </div>
  );
}
