import { type FocusEvent, type ReactNode, useEffect, useId, useLayoutEffect, useRef, useState } from 'react';
import type { Node } from '~/editor/core/node.ts';
import { useEditorView } from '~/editor/services/editor_context.ts';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { classes } from '~/ui_kit/elements/classes.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './ai_panel.module.css';
import { openAIServer } from './ai_servers.ts';
import { type Stretch, useStretch } from './use_stretch.ts';

interface AIPanelProps {
  title: string;
  /** It stands below them. */
  blocks: () => readonly Node[];
  /** An answer that is on its way. It shows where it will stand: in the blocks' place, or below them. */
  preview?: { readonly text: string; readonly isBelow: boolean } | undefined;
  /** Why there is no answer, or not all of it. */
  failure: string;
  buttons: ReactNode;
  children?: ReactNode;
  /** Escape was pressed. */
  onEscape: () => void;
  /** Where it's given, the text can't be touched meanwhile. */
  onTapOutside?: () => void;
}

/** A card that lies over the page, below the blocks that it is about. */
export function AIPanel({
  title,
  blocks,
  preview,
  failure,
  buttons,
  children,
  onEscape,
  onTapOutside,
}: AIPanelProps) {
  const { style } = useEditorView();
  const overlay = useRef<HTMLDivElement>(null);
  const card = useRef<HTMLDivElement>(null);
  const stretch = useStretch(overlay, blocks);
  const heading = useId();
  /** What leaves the device, and where it goes. */
  const [isExplained, explain] = useState(false);
  const written = preview?.text ? preview : undefined;
  useInSight(card, stretch, preview !== undefined);
  const focusIn = useFocusKept(card);

  const isInPlace = written && !written.isBelow;
  const top = isInPlace ? stretch?.top : stretch?.bottom;
  const minBlockSize = isInPlace && stretch ? stretch.bottom - stretch.top : undefined;
  return (
    <>
      {onTapOutside && (
        // biome-ignore lint/a11y/noStaticElementInteractions: with keys, Escape does the same
        // biome-ignore lint/a11y/useKeyWithClickEvents: with keys, Escape does the same
        <div className={css.barrier} data-own-taps onClick={onTapOutside} />
      )}
      <div
        ref={overlay}
        className={classes(css.overlay, written && css.writing)}
        style={{ top, minBlockSize, opacity: stretch ? 1 : 0 }}
        data-own-taps
      >
        {written && (
          <div style={{ ...style.text, padding: style.padding }} aria-hidden="true">
            {written.text.split(/\r\n?|\n/).map((line, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: lines only come at the end
              <div key={index} className={css.line} dir="auto">
                {line}
              </div>
            ))}
          </div>
        )}
        <section
          ref={card}
          data-surface
          className={css.card}
          aria-labelledby={heading}
          tabIndex={-1}
          {...focusIn}
          onKeyDown={(event) => {
            if (event.key !== 'Escape' || belongsToWord(event.nativeEvent)) return;
            event.preventDefault();
            onEscape();
          }}
        >
          <div className={css.head}>
            <StyledText as="h2" id={heading} fontWeight={500} maxLines={2} color="var(--text-strong)">
              {title}
            </StyledText>
            <TapArea className={css.more} aria-expanded={isExplained} onTap={() => explain(!isExplained)}>
              {t('document.plugins.autoGeneratorLearnMore')}
            </TapArea>
          </div>
          {isExplained && (
            <StyledText as="p" lineHeight={20} color="var(--text-2)" maxLines={Infinity}>
              {t('document.ai.about', { server: new URL(openAIServer!).host })}
            </StyledText>
          )}
          {children}
          {failure && (
            <p className={css.failure} role="alert">
              {failure}
            </p>
          )}
          <div className={css.buttons}>{buttons}</div>
          <StyledText fontSize={12} color="var(--text-2)" maxLines={2}>
            {t('document.plugins.warning')}
          </StyledText>
        </section>
      </div>
    </>
  );
}

interface AIButtonProps {
  label: string;
  isPrimary?: boolean;
  onTap: (() => void) | undefined;
}

export const AIButton = ({ label, isPrimary = false, onTap }: AIButtonProps) => (
  <TapArea className={classes(css.button, isPrimary && css.primary)} disabled={!onTap} onTap={onTap}>
    {label}
  </TapArea>
);

/** A button that has the focus may go with what it did. The focus then stays in the card. */
function useFocusKept(card: { readonly current: HTMLElement | null }) {
  const isHere = useRef(false);
  useEffect(() => {
    if (isHere.current && document.activeElement === document.body) {
      card.current!.focus({ preventScroll: true });
    }
  });
  return {
    onFocus: () => {
      isHere.current = true;
    },
    onBlur: ({ relatedTarget }: FocusEvent) => {
      if (relatedTarget && !card.current?.contains(relatedTarget)) isHere.current = false;
    },
  };
}

/**
 * The page follows the card over this many pixels at once. If it is further away, somebody has scrolled to read there.
 */
const growth = 160;

/** Scrolls the card into sight when it comes up, and keeps it there while it moves on with its text. */
function useInSight(
  card: { readonly current: HTMLElement | null },
  stretch: Stretch | undefined,
  isComing: boolean,
): void {
  const { scroll } = useEditorView();
  const known = useRef<Stretch>(undefined);
  /**
   * Whether it may move as far as it likes, as when it comes up. Much of an answer may come at once, and when it is whole
   * it becomes blocks, which may stand much higher or lower, and are drawn bit by bit.
   */
  const isFollowed = useRef(false);
  const reveal = useRef((reach: number) => {
    const box = card.current!.getBoundingClientRect();
    const { top, bottom } = scroll.visiblePart;
    const hidden = box.bottom + 12 - bottom;
    const above = top + 12 - box.top;
    if (hidden > 0 && hidden < reach) scroll.jumpTo(scroll.dy + Math.min(hidden, -above));
    // What covered the page has gone: there is room for the card's beginning, too.
    else if (above > 0 && above < reach) scroll.jumpTo(scroll.dy - Math.min(-hidden, above));
  });
  const isInSight = useRef(() => {
    const box = card.current!.getBoundingClientRect();
    const { top, bottom } = scroll.visiblePart;
    return box.top < bottom && box.bottom > top;
  });
  useLayoutEffect(() => {
    if (!stretch) return;
    const mayJump = isFollowed.current || !known.current;
    // A whole answer becomes blocks, whose place is only known with the next stretch.
    const isPlaced = isComing || stretch !== known.current;
    reveal.current(mayJump && isPlaced ? Number.POSITIVE_INFINITY : growth);
    known.current = stretch;
    if (isComing) isFollowed.current = isInSight.current();
  });
  useLayoutEffect(() => {
    // Once the answer is whole, any press, key or turn of the wheel ends the following.
    const events = isComing ? ['scroll'] : ['pointerdown', 'wheel', 'keydown'];
    const follow = () => {
      isFollowed.current = isComing && isInSight.current();
    };
    for (const event of events) window.addEventListener(event, follow, { capture: true, passive: true });
    return () => {
      for (const event of events) window.removeEventListener(event, follow, { capture: true });
    };
  }, [isComing]);
  useEffect(() => {
    // The text gets smaller when the keyboard comes up for the card's own field.
    const view = new ResizeObserver(() => {
      if (card.current!.contains(document.activeElement)) reveal.current(Number.POSITIVE_INFINITY);
    });
    view.observe(card.current!.closest('[data-own-taps]')!.parentElement!.parentElement!);
    return () => view.disconnect();
  }, [card]);
}
