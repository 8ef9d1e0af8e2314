/*
 * Provides the building blocks of the settings: a titled group, a row that tells something or can
 * be tapped, and a row with a switch. They keep no setting themselves: they draw what the caller
 * passes in and report taps through callbacks.
 */
import { type ReactNode, type Ref, useId } from 'react';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { OptionTileSwitch } from '~/ui_kit/option_tile/option_tile_switch.tsx';
import css from './setting_group.module.css';

/** Settings that belong together. */
export function MobileSettingGroup({ title, children }: { title: string; children: ReactNode }) {
  // Ties the heading to the section, which assistive technology then names by its title. useId
  // keeps the ids apart when several groups stand on one page.
  const id = useId();
  return (
    <section className={css.group} aria-labelledby={id}>
      <StyledText
        as="h2"
        id={id}
        fontSize={16}
        lineHeight={22}
        fontWeight={600}
        color="var(--text-strong)"
        maxLines={2}
      >
        {title}
      </StyledText>
      {children}
    </section>
  );
}

interface MobileSettingItemProps {
  name: string;
  /**
   * An empty string counts as none, so a caller may pass '' when there is nothing to show.
   */
  subtitle?: string;
  /** What is chosen at present. */
  value?: string;
  /** For the value. */
  fontFamily?: string;
  /** Without it the row only tells. */
  onTap?: () => void;
  /**
   * Set only if there is an onTap: a row that merely tells is a div and doesn't get the ref. A
   * caller that reads the ref, as LanguageGroup does, has to pass onTap too.
   */
  ref?: Ref<HTMLButtonElement>;
}

export function MobileSettingItem({ name, subtitle, value, fontFamily, onTap, ref }: MobileSettingItemProps) {
  const content = (
    <>
      <span className={css.name}>
        <StyledText fontWeight={500} maxLines={2}>
          {name}
        </StyledText>
        {subtitle && (
          <StyledText fontSize={12} lineHeight={16} color="var(--text-2)" overflow="ellipsis">
            {subtitle}
          </StyledText>
        )}
      </span>
      <span className={css.end}>
        {value && (
          <StyledText maxLines={3} fontFamily={fontFamily}>
            {value}
          </StyledText>
        )}
        {onTap && <SvgIcon icon="16x/arrow_right" size={18} />}
      </span>
    </>
  );
  // A row without onTap is no button and, by the test above, has no arrow that would promise a way
  // on.
  if (!onTap) return <div className={css.item}>{content}</div>;
  return (
    <TapArea ref={ref} className={css.item} pressReach={10} onTap={onTap}>
      {content}
    </TapArea>
  );
}

interface MobileSettingSwitchProps {
  name: string;
  /**
   * Comes from the caller, and the switch doesn't change it: a tap with true reports false, and
   * the row looks the same until the caller passes false.
   */
  value: boolean;
  /** What keeps the value from changing yet. */
  waiting?: ReactNode;
  /** Without it the switch stays as it is. */
  onChanged?: ((value: boolean) => void) | undefined;
}

/**
 * The whole row is the switch, with its role and aria-checked, so that a tap on the name works as
 * well as one on the drawn switch.
 */
export const MobileSettingSwitch = ({ name, value, waiting, onChanged }: MobileSettingSwitchProps) => (
  <TapArea
    className={css.item}
    pressReach={10}
    role="switch"
    aria-checked={value}
    disabled={!onChanged}
    onTap={() => onChanged?.(!value)}
  >
    <StyledText fontWeight={500} maxLines={2}>
      {name}
    </StyledText>
    <span className={css.end}>
      {waiting}
      <OptionTileSwitch value={value} />
    </span>
  </TapArea>
);
