/*
 * Shows the name of the user and opens a sheet to change it. The name can be stored from the form,
 * by its button or by submitting the field, or by the work that runs when the sheet closes. Both
 * ways go through update, and isStored keeps the second from repeating the first.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { services } from '~/base/services.ts';
import { longestShortText, shorten } from '~/base/short_text.ts';
import { useHeldText } from '~/ui_kit/draft_text_field/use_held_text.ts';
import { StyledTextField } from '~/ui_kit/elements/styled_text_field.tsx';
import { RoundedTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { useClosingWork } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { isCloudSyncEnabled } from '~/user/cloud/cloud_env.ts';
import { shownEmail } from '~/user/shown_email.ts';
import { userProfileKey } from '~/user/user_profile.ts';
import type { UserProfilePB } from '~proto/user_pb.ts';
import css from './personal_info_group.module.css';
import { MobileSettingGroup, MobileSettingItem } from './setting_group.tsx';

/**
 * The row shows a shortened name, while the sheet gets the whole one to edit. The email shows only
 * while cloud sync is enabled.
 */
export const PersonalInfoGroup = ({ user }: { user: UserProfilePB }) => (
  <MobileSettingGroup title={t('settings.mobile.personalInfo')}>
    <MobileSettingItem
      name={shorten(user.name)}
      subtitle={isCloudSyncEnabled() ? shownEmail(user) : undefined}
      onTap={() => void editUserName(user.name)}
    />
  </MobileSettingGroup>
);

/**
 * The form gets close as onStored, so that it decides itself when the sheet may go.
 */
const editUserName = (name: string): Promise<void> =>
  openSheet((close) => <UserNameForm name={name} onStored={close} />, {
    title: t('settings.mobile.username'),
    withDragHandle: true,
    withHeader: true,
    withCloseButton: true,
    withDivider: false,
    padding: '8px 16px 16px',
  });

/**
 * Stays open until the name is stored, so that it can be corrected if it is refused. Closing the sheet also stores a
 * new name; Escape gives it up.
 */
function UserNameForm({ name: before, onStored }: { name: string; onStored: () => void }) {
  const [name, setName] = useState(before);
  const [isRefused, setRefused] = useState(false);
  const field = useRef<HTMLInputElement>(null);
  useLayoutEffect(() => field.current!.focus({ preventScroll: true }), []);

  // A ref and not state, because store reads it right after update, in the same run; state would
  // still have the value from the render in which that run began.
  const isStored = useRef(false);
  const given = name.trim();
  const update = async () => {
    const stored = await services.get(userProfileKey).update({ name: given });
    isStored.current = stored.kind === 'success';
  };
  // The held text is '' when there is nothing to keep: for blanks alone, and for 'Ann' edited to '
  // Ann ', which is 'Ann' again once trimmed.
  useHeldText({ kind: 'userName' }, before, given === before ? '' : given);
  useClosingWork(async (isGivenUp) => {
    // Closing stores only a name that isn't given up, isn't empty, differs from the old one and
    // isn't stored yet. Without the last test, saving 'Bo' with the button would store it a second
    // time as the sheet closes.
    if (!isGivenUp && given && given !== before && !isStored.current) await update();
  });
  const store = async () => {
    // Blanks alone count as empty. The name is then refused with an error and the focus goes back
    // to the field, without a call to update.
    setRefused(given === '');
    if (given === '') return field.current!.focus();
    await update();
    // When update fails the sheet stays open with the typed name in it.
    if (isStored.current) onStored();
  };
  return (
    <div className={css.form}>
      <div>
        <StyledTextField
          ref={field}
          label={t('settings.mobile.username')}
          text={name}
          height={48}
          maxLength={longestShortText}
          showCounter={false}
          textInputAction="done"
          errorText={isRefused ? t('settings.mobile.usernameEmptyError') : undefined}
          onChanged={(text) => {
            setName(text);
            setRefused(false);
          }}
          onSubmitted={() => void store()}
        />
        {isRefused && (
          <p role="alert" className={css.problem}>
            {t('settings.mobile.usernameEmptyError')}
          </p>
        )}
      </div>
      <RoundedTextButton title={t('button.save')} height={48} radius={12} onPressed={() => void store()} />
    </div>
  );
}
