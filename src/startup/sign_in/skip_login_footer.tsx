/*
 * Draws a footer with up to two links to outside pages and a button that names the current
 * language and opens the choice of others. A link whose address is empty isn't drawn, so the row
 * of links may be empty while the language button stays. No state is kept here: addresses are
 * imported, and the language is read while rendering.
 */
import { LanguageChoices } from '~/mobile/settings/language_choices.tsx';
import { openLink } from '~/platform/links.ts';
import { codePage, newsletterPage } from '~/platform/maker_addresses.ts';
import { languageFromLocale } from '~/settings/language_names.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { ChoiceGroup } from '~/ui_kit/option_tile/choice_group.tsx';
import { Popover } from '~/ui_kit/popover/popover.tsx';
import { currentLocale, t } from '~/ui_kit/translations/index.ts';
import css from './skip_login_footer.module.css';

/** Leads to the makers' pages, as far as the build names them, and to another language. */
export const SkipLoginFooter = () => (
  <footer className={css.footer}>
    <div className={css.links}>
      {codePage && <OutsideLink text={t('githubStarText')} address={codePage} />}
      {newsletterPage && <OutsideLink text={t('subscribeNewsletterText')} address={newsletterPage} />}
    </div>
    <LanguagePicker />
  </footer>
);

/**
 * The address must be there already: the footer checks it before it renders a link, and nothing is
 * checked again at the tap.
 */
const OutsideLink = ({ text, address }: { text: string; address: string }) => (
  <TapArea onTap={() => openLink(address)}>
    <StyledText fontSize={12} fontWeight={500} color="var(--accent-text)" overflow="ellipsis">
      {text}
    </StyledText>
  </TapArea>
);

/**
 * Choosing is left wholly to LanguageChoices, which gets no handler from here. The name on the
 * button is worked out from currentLocale() during rendering, so it follows a change of language
 * when this is rendered again.
 */
const LanguagePicker = () => (
  <Popover
    direction="topWithRightAligned"
    label={t('titleBar.language')}
    clickHandler="gestureDetector"
    popupBuilder={() => (
      <div className={css.languages}>
        <ChoiceGroup label={t('titleBar.language')} opensAtChosen>
          <LanguageChoices />
        </ChoiceGroup>
      </div>
    )}
  >
    <TapArea className={css.language}>
      <SvgIcon icon="24x/ethernet" size={20} color="var(--icon-2)" />
      <StyledText overflow="ellipsis">{languageFromLocale(currentLocale())}</StyledText>
      <SvgIcon icon="24x/drop_menu_hide" size={20} color="var(--icon-2)" />
    </TapArea>
  </Popover>
);
