/*
 * Lets the state of the guest bloc decide what one button says and does. A tap that comes before
 * the state is known is noted in a ref and carried out when the answer arrives. Once an earlier
 * guest is opened, the app is started afresh; a failure is shown as a message.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { useOwnBloc, useStore } from '~/base/react.ts';
import { runApplication } from '~/base/run_application.ts';
import { RoundedTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { AnonUserBloc, type AnonUserState } from '~/user/auth/anon_user_bloc.ts';

interface AnonymousSignInButtonProps {
  newGuestLabel: string;
  earlierGuestLabel?: string;
  onNewGuest: () => void;
  /** Shown below to whoever has been a guest. */
  earlierGuestNote?: ReactNode;
}

/**
 * Starts without an account. Whoever has been a guest on this device comes back to their own pages, so a
 * tap counts once that is known.
 */
export function AnonymousSignInButton({
  newGuestLabel,
  earlierGuestLabel = newGuestLabel,
  onNewGuest,
  earlierGuestNote,
}: AnonymousSignInButtonProps) {
  const bloc = useOwnBloc(() => new AnonUserBloc(), []);
  const state = useStore(bloc);
  useEffect(() => {
    if (state.type === 'opened') void runApplication();
    else if ('failure' in state && state.failure) showMessage(state.failure.msg, { lines: 6 });
  }, [state]);
  // A ref, since noting the tap needs no new drawing.
  const wasTappedEarly = useRef(false);
  const actions: Partial<Record<AnonUserState['type'], () => void>> = {
    asking: () => {
      wasTappedEarly.current = true;
    },
    unknown: () => bloc.add({ type: 'initial' }),
    none: onNewGuest,
    found: () => bloc.add({ type: 'openAnonUser' }),
    // Further taps do nothing while the guest is being opened.
    opening: () => {},
  };
  // Without a dependency list it runs after each drawing, with that drawing's actions. The note is
  // cleared first, so one early tap acts once: tapped while `asking`, then `none`, it calls
  // `onNewGuest` a single time.
  useEffect(() => {
    if (!wasTappedEarly.current || state.type === 'asking') return;
    wasTappedEarly.current = false;
    // If the question failed, the early tap isn't turned into another try; the button offers that
    // itself.
    if (state.type !== 'unknown') actions[state.type]?.();
  });
  const labels: Partial<Record<AnonUserState['type'], string>> = {
    unknown: t('button.tryAgain'),
    found: earlierGuestLabel,
    opening: earlierGuestLabel,
  };
  return (
    <>
      <RoundedTextButton
        title={labels[state.type] ?? newGuestLabel}
        height={56}
        radius={8}
        onPressed={actions[state.type]}
      />
      {state.type === 'found' && earlierGuestNote}
    </>
  );
}
