/*
 * Lists the AI servers that have an address and lets people store a key for each of them. An entry
 * of the list goes to the sheet, whose form writes the key into the user's profile and closes the
 * sheet once that succeeds.
 */
import { useState } from 'react';
import { services } from '~/base/services.ts';
import { ObscurableTextField } from '~/ui_kit/elements/obscurable_text_field.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { RoundedTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { userProfileKey } from '~/user/user_profile.ts';
import css from './ai_keys.module.css';
import { openAIServer, stabilityAIServer } from './ai_servers.ts';

/**
 * `as const` keeps each name a literal type, so that it can index the profile's state; a plain
 * string could not.
 */
const keys = [
  { name: 'openaiKey', label: 'document.ai.openAIKey', server: openAIServer },
  { name: 'stabilityAiKey', label: 'document.ai.stabilityAIKey', server: stabilityAIServer },
] as const;

type AIKey = (typeof keys)[number];

/** The person's keys for the servers that the build names. */
export const aiKeys: readonly AIKey[] = keys.filter(({ server }) => server);

/** Lets people enter a key. One that is stored never shows again. */
export const editAIKey = (key: AIKey): Promise<void> =>
  openSheet<void>((close) => <KeyForm aiKey={key} onStored={close} />, {
    title: t(key.label),
    withDragHandle: true,
    withHeader: true,
    withCloseButton: true,
    withDivider: false,
    padding: '8px 16px 16px',
  });

/** Stays until the key is stored, so that it needn't be entered again after a refusal. */
function KeyForm({ aiKey: { name, label, server }, onStored }: { aiKey: AIKey; onStored: () => void }) {
  const profile = services.get(userProfileKey);
  // Held here because Enter and the save button both store it.
  const [text, setText] = useState('');
  const store = async () => {
    const stored = await profile.update({ [name]: text.trim() });
    if (stored.kind === 'success') onStored();
  };
  // The form needs an entry that has passed the filter of `aiKeys`: without a server, `new URL`
  // would throw while it is drawn. Of a stored key only the fact is shown, not its text.
  return (
    <div className={css.form}>
      <StyledText as="p" lineHeight={20} color="var(--text-2)" maxLines={Infinity}>
        {t('document.ai.aboutKey', { server: new URL(server!).host })}
        {profile.state?.[name] && ` ${t('document.ai.keyIsStored')}`}
      </StyledText>
      <ObscurableTextField
        hintText={t(label)}
        obscureToggle
        autoComplete="off"
        autoFocus
        onChanged={setText}
        onSubmitted={() => void store()}
      />
      <RoundedTextButton title={t('button.save')} height={48} radius={12} onPressed={() => void store()} />
    </div>
  );
}
