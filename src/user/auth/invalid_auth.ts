import { logRefusal } from '~/bridge/log_refusal.ts';
import { listen } from '~/bridge/notifications.ts';
import { AuthStatePB } from '~proto/user_pb.ts';

/** Hears when the cloud no longer accepts the session, until the function that it returns is called. */
export const listenToInvalidAuth = (onInvalidAuth: () => void): (() => void) =>
  listen('auth_state_change_notification', {
    UserAuthStateChanged: (result) => {
      if (result.kind === 'failure') logRefusal(result.failure);
      else if (result.value.state === AuthStatePB.InvalidAuth) onInvalidAuth();
    },
  });
