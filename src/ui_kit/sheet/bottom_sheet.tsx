import {
  type CSSProperties,
  type MouseEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useRef,
} from 'react';
import { AppBarBackButton, AppBarCloseButton, AppBarDoneButton } from '../app_bar/app_bar_buttons.tsx';
import { leaveFocus } from '../elements/leave_focus.ts';
import { StyledText } from '../elements/styled_text.tsx';
import { SvgIcon } from '../icons/svg_icon.tsx';
import { Scrim } from '../stack/scrim.tsx';
import { useMotion } from '../stack/use_motion.ts';
import { usePage, usePlace } from '../stack/use_page.ts';
import { t } from '../translations/index.ts';
import css from './bottom_sheet.module.css';
import { useHalfRow } from './half_row.ts';
import { useKeyboardPlace } from './keyboard_place.ts';
import { MobileDragHandle } from './mobile_drag_handle.tsx';
import { useSheetDrag } from './use_sheet_drag.ts';

interface SheetHeader {
  /** The sheet's title; a screen reader says it even where no header is shown. */
  readonly title?: string;
  /** What a screen reader calls the sheet, where that says more than the title. */
  readonly label?: string;
  readonly withBackButton?: boolean;
  /** What the back button does; by default it closes the sheet. */
  readonly onBack?: () => void;
  readonly withCloseButton?: boolean;
  /** Closes the sheet without a value. */
  readonly withDoneButton?: boolean;
}

export interface SheetOptions extends SheetHeader {
  /** Around the content, as in CSS. Applied only where the sheet follows the keyboard. */
  readonly padding?: string | number;
  readonly backgroundColor?: string;
  readonly boxShadow?: string;
  /** The colour laid over the screen behind the sheet. */
  readonly backdropColor?: string;
  readonly withDragHandle?: boolean;
  readonly withHeader?: boolean;
  /** A line under the header. */
  readonly withDivider?: boolean;
  /** For rows of which none may be overlooked: where not all have room, one is cut in half at the sheet's end. */
  readonly endsInRow?: boolean;
  /** For what is scrolled: it goes on to the sheet's lower edge. */
  readonly withoutEndSpace?: boolean;
  /** Keeps the content above the soft keyboard. */
  readonly followKeyboard?: boolean;
  /** A sheet whose height the person changes; the fractions are parts of the screen's height. */
  readonly draggable?: boolean;
  readonly startFraction?: number;
  readonly minFraction?: number;
  readonly maxFraction?: number;
}

export function BottomSheet({
  children,
  onDismiss,
  ...options
}: SheetOptions & { children: ReactNode; onDismiss: () => void }) {
  const {
    title,
    withDragHandle = false,
    withHeader = false,
    withDivider = true,
    followKeyboard = true,
  } = options;
  const { draggable = false, startFraction = 0.51, minFraction = 0.5, maxFraction = 0.8 } = options;
  const sheet = useRef<HTMLDivElement>(null);
  const { phase } = usePlace();
  const { giveUp } = usePage();
  const content = useRef<HTMLDivElement>(null);
  const keyboard = useKeyboardPlace(sheet);
  useHalfRow(content, options.endsInRow === true);
  useFieldInSight(content, keyboard.inset > 0);
  useMotion(sheet);
  useSheetDrag(sheet, {
    heights: draggable ? { least: minFraction, greatest: maxFraction } : undefined,
    onDismiss,
  });

  const inset = `${followKeyboard ? keyboard.inset : 0}px`;
  const style: CSSProperties & Record<`--${string}`, string> = {
    background: options.backgroundColor,
    boxShadow: options.boxShadow,
    '--keyboard-inset': inset,
  };
  // In a low window its part of the screen would hold next to nothing.
  if (draggable) {
    style.blockSize = `calc(max(${startFraction * 100}%, min(100% - 72px, 300px)) + ${inset})`;
  }
  const hasFrame = withDragHandle || withHeader;

  return (
    <>
      <Scrim color={options.backdropColor} onTap={onDismiss} />
      <div
        ref={sheet}
        className={css.sheet}
        style={style}
        data-phase={phase}
        data-waiting={keyboard.isUnknown || undefined}
        data-on-keyboard={(followKeyboard && keyboard.inset > 0) || undefined}
        role="dialog"
        tabIndex={-1}
        aria-modal="true"
        aria-label={options.label ?? title}
        onMouseDown={keyboard.inset > 0 ? keepKeyboard : undefined}
      >
        {withDragHandle && <MobileDragHandle />}
        {withHeader && <BottomSheetHeader {...options} />}
        {withHeader && withDivider && <hr className={css.divider} />}
        <div
          ref={content}
          className={css.content}
          style={followKeyboard && !draggable ? { padding: options.padding } : undefined}
          data-spaced={(hasFrame && !draggable && !options.withoutEndSpace) || undefined}
        >
          {children}
        </div>
        <button type="button" className={css.unseenClose} aria-label={t('button.close')} onClick={giveUp}>
          <SvgIcon icon="16x/m_app_bar_close" size={20} />
        </button>
      </div>
    </>
  );
}

/**
 * Whoever chooses something while they write goes on writing: without the keyboard, the sheet would fall from under the
 * next tap.
 */
function keepKeyboard(event: MouseEvent): void {
  if ((event.target as Element).closest('[role="radio"], [role="checkbox"]')) leaveFocus(event);
}

/** The keyboard leaves little of a sheet on a phone's side. The field that is written in stays in that. */
function useFieldInSight(content: RefObject<HTMLElement | null>, isOnKeyboard: boolean): void {
  useEffect(() => {
    if (!isOnKeyboard) return;
    const sizes = new ResizeObserver(() => {
      const field = document.activeElement;
      if (!field?.matches('input, textarea') || !content.current!.contains(field)) return;
      field.scrollIntoView({ block: 'nearest', inline: 'nearest' });
    });
    sizes.observe(content.current!);
    return () => sizes.disconnect();
  }, [content, isOnKeyboard]);
}

interface BottomSheetHeaderProps extends SheetHeader {
  /** Stands at the end, in place of the button that only closes. */
  readonly children?: ReactNode;
}

/** A sheet's first line. One that changes with the content is drawn by the content, and stays in sight. */
export function BottomSheetHeader({
  title = '',
  withBackButton,
  onBack,
  withCloseButton,
  withDoneButton,
  children,
}: BottomSheetHeaderProps) {
  const page = usePage();
  return (
    <div className={css.header} data-sheet-grip data-gives-way={!(children || withDoneButton) || undefined}>
      <div>
        {withBackButton && <AppBarBackButton onTap={onBack} />}
        {withCloseButton && !withBackButton && <AppBarCloseButton />}
      </div>
      <StyledText as="h2" fontSize={16} lineHeight={20} fontWeight={500} textAlign="center" maxLines={2}>
        {title}
      </StyledText>
      <div className={css.end}>
        {children ?? (withDoneButton && <AppBarDoneButton onTap={() => page.close()} />)}
      </div>
    </div>
  );
}
