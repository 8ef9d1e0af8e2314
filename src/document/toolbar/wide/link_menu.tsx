/*
 * Opens a popover for editing a link and turns the way it closes into an answer: a new address, an
 * empty one for removing the link, or undefined for no change. The popover's content keeps the
 * typed text in React state for drawing and reports each change outwards, so that the opening
 * function still knows it when the popover is left without submitting. The document isn't changed
 * here; the caller gets the text and address back.
 */
import { useState } from 'react';
import { copyLink, type LinkContent, openUrl } from '~/editor/commands/link_commands.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Selection } from '~/editor/core/selection.ts';
import { isLinkAddress } from '~/platform/links.ts';
import { SmallIconButton } from '~/ui_kit/elements/icon_buttons.tsx';
import { RowButton } from '~/ui_kit/elements/row_button.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { StyledTextField } from '~/ui_kit/elements/styled_text_field.tsx';
import { type IconName, SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './link_menu.module.css';
import { openTextPopover } from './open_text_popover.ts';

/** Shows the address of a link beside its words, which stay selected meanwhile. Answers with what became of it. */
export async function openLinkMenu(
  state: EditorState,
  selection: Selection,
  { text, href }: LinkContent,
): Promise<LinkContent | undefined> {
  // Kept outside the component because valueOnLeaving is asked from outside it. Starting with href
  // makes an untouched field count as no change.
  let typed = href;
  const address = await openTextPopover<string>(state, {
    selection,
    label: t(href ? 'editor.editLink' : 'editor.addYourLink'),
    surface: { inlineSize: 300 },
    draw: (close) => (
      <LinkMenu
        href={href}
        onTyped={(now) => {
          typed = now;
        }}
        onSubmit={close}
        onDone={close}
      />
    ),
    // A press in the text also takes over the typed address. Escape leaves the link as it was.
    valueOnLeaving: () => (typed !== href && isLinkAddress(typed) ? typed : undefined),
  });
  // Compares with undefined on purpose: an empty address is an answer too and means that the link
  // goes away. A plain truth test would lose it. The text is handed back unchanged.
  return address === undefined ? undefined : { text, href: address };
}

interface LinkMenuProps {
  /** Empty for words that lead nowhere yet. */
  href: string;
  /**
   * Told about each change, including addresses that aren't valid; the check follows when the
   * popover is left.
   */
  onTyped: (address: string) => void;
  /** Called with an address, or with none to take the link away. */
  onSubmit: (address: string) => void;
  /**
   * Closes without an address, so the link stays as it was.
   */
  onDone: () => void;
}

function LinkMenu({ href, onTyped, onSubmit, onDone }: LinkMenuProps) {
  const [address, setAddress] = useState(href);
  const [isWrong, setWrong] = useState(false);
  // The one way for the text to change, from typing as well as from the clear button. It keeps the
  // field, the warning and the opener's copy in step; setting only the address would let leaving
  // the popover answer with an older text.
  const change = (typed: string) => {
    setAddress(typed);
    setWrong(!isLinkAddress(typed));
    onTyped(typed);
  };
  // Closes only if copying worked; otherwise the popover stays open. It copies what the field
  // holds now, which may differ from the link in the document.
  const copy = async () => {
    if (await copyLink(address)) onDone();
  };
  // Title and actions depend on the href from the opening, not on the typed address, so they don't
  // jump while somebody types. Removing submits an empty address directly and so passes by the
  // check that Enter goes through.
  return (
    <div className={css.menu}>
      <StyledText as="h2" fontWeight={500} color="var(--text-strong)">
        {t(href ? 'editor.editLink' : 'editor.addYourLink')}
      </StyledText>
      <StyledTextField
        className={css.field}
        hintText={t('editor.urlHint')}
        text={address}
        autoFocus
        inputMode="url"
        height={40}
        errorText={isWrong ? t('editor.incorrectLink') : undefined}
        onChanged={change}
        onSubmitted={(typed) => (isLinkAddress(typed) ? onSubmit(typed) : setWrong(true))}
        suffixIcon={
          address && (
            <SmallIconButton
              label={t('button.clear')}
              icon={<SvgIcon icon="16x/close" size={16} />}
              onPressed={() => change('')}
            />
          )
        }
      />
      {isWrong && (
        <p role="alert" className={css.problem}>
          {t('editor.incorrectLink')}
        </p>
      )}
      {href && (
        <div className={css.actions}>
          <Action
            icon="16x/url"
            label={t('editor.openLink')}
            isOff={!address}
            onTap={() => openUrl(address)}
          />
          <Action icon="16x/copy" label={t('editor.copyLink')} isOff={!address} onTap={() => void copy()} />
          <Action
            icon="16x/delete"
            label={t('editor.removeLink')}
            color="var(--danger)"
            onTap={() => onSubmit('')}
          />
        </div>
      )}
    </div>
  );
}

interface ActionProps {
  icon: IconName;
  label: string;
  color?: string;
  isOff?: boolean;
  onTap: () => void;
}

/**
 * isOff has to stand before color, whose default reads it. A colour given by the caller wins even
 * when the action is off; with neither, icon and label each fall back to their own.
 */
const Action = ({
  icon,
  label,
  isOff = false,
  color = isOff ? 'var(--text-off)' : undefined,
  onTap,
}: ActionProps) => (
  <RowButton
    leftIcon={<SvgIcon icon={icon} size={20} color={color ?? 'var(--icon-2)'} />}
    leftIconSize={20}
    iconPadding={10}
    margin="8px"
    fillRow
    disable={isOff}
    onTap={onTap}
  >
    <StyledText overflow="ellipsis" color={color ?? 'var(--text-strong)'}>
      {label}
    </StyledText>
  </RowButton>
);
