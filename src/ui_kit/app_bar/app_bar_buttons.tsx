/*
 * Builds the tappable buttons of an app bar. AppBarButton lays a TapArea out for the start or the
 * end of the bar, and most of the others fill it with an icon or a word. NuvexAppBar picks back,
 * close or cancel by its leadingType; these ask usePage for the page they stand in and act on it
 * when they get no onTap. The done and more buttons know nothing of the page, so whoever places
 * them decides what a tap does.
 */
import type { ReactNode } from 'react';
import { classes } from '../elements/classes.ts';
import { StyledText } from '../elements/styled_text.tsx';
import { TapArea } from '../elements/tap_area.tsx';
import { SvgIcon } from '../icons/svg_icon.tsx';
import { usePage } from '../stack/use_page.ts';
import { t } from '../translations/index.ts';
import css from './app_bar.module.css';

interface AppBarButtonProps {
  onTap: () => void;
  children: ReactNode;
  /** Stands at the end of the bar, not at its start. */
  isTrailing?: boolean;
  /** What a screen reader says where the content has no text. */
  label?: string;
}

export function AppBarButton({ onTap, children, isTrailing = false, label }: AppBarButtonProps) {
  return (
    <TapArea
      data-bar-button
      className={classes(css.button, isTrailing ? css.trailing : css.leading)}
      label={label}
      onTap={onTap}
    >
      {children}
    </TapArea>
  );
}

/**
 * The type names undefined outright, so that NuvexAppBar can hand on its own optional onTapLeading
 * as it is, and the default below still takes over.
 */
interface LeavingButtonProps {
  /** By default the button closes the page or sheet that it stands in. */
  onTap?: (() => void) | undefined;
}

export function AppBarBackButton({ onTap }: LeavingButtonProps) {
  const page = usePage();
  // The arrow calls close on the page and without arguments, whatever TapArea hands to its
  // handler.
  return (
    <AppBarButton onTap={onTap ?? (() => page.close())} label={t('button.back')}>
      <SvgIcon icon="16x/m_app_bar_back" size={20} />
    </AppBarButton>
  );
}

export function AppBarCloseButton({ onTap }: LeavingButtonProps) {
  const page = usePage();
  // Unlike back, this gives the page up instead of closing it. Work registered with useClosingWork
  // is told which of the two happened: RenameSheetEditor, for one, saves a typed name only when it
  // wasn't given up.
  return (
    <AppBarButton onTap={onTap ?? page.giveUp} label={t('button.close')}>
      <SvgIcon icon="16x/m_app_bar_close" size={20} />
    </AppBarButton>
  );
}

export function AppBarCancelButton({ onTap }: LeavingButtonProps) {
  const page = usePage();
  // No label is needed here, as the word inside already names the button.
  return (
    <AppBarButton onTap={onTap ?? page.giveUp}>
      <StyledText overflow="ellipsis">{t('button.cancel')}</StyledText>
    </AppBarButton>
  );
}

export function AppBarDoneButton({ onTap }: { onTap: () => void }) {
  return (
    <AppBarButton onTap={onTap} isTrailing>
      <StyledText fontWeight={500} textAlign="end" color="var(--accent-text)">
        {t('button.Done')}
      </StyledText>
    </AppBarButton>
  );
}

export function AppBarMoreButton({ onTap }: { onTap: () => void }) {
  return (
    <AppBarButton onTap={onTap} isTrailing label={t('button.more')}>
      <SvgIcon icon="16x/three-dots" size={20} />
    </AppBarButton>
  );
}

/** A compact filled button that ends a page's work. */
export function FilledDoneButton({ onTap }: { onTap: () => void }) {
  // This one doesn't go through AppBarButton, so it has neither the data-bar-button mark nor the
  // leading and trailing classes; its look hangs on the wrapper's class alone.
  return (
    <div className={css.filledDone}>
      <TapArea onTap={onTap}>
        <StyledText fontSize={16} fontWeight={500} overflow="ellipsis">
          {t('button.done')}
        </StyledText>
      </TapArea>
    </div>
  );
}
