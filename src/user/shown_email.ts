import type { UserProfilePB } from '~proto/user_pb.ts';

/** The address to show. A guest's own was made up for the core, so there is none. */
export const shownEmail = ({ email }: Pick<UserProfilePB, 'email'>): string =>
  email.endsWith('@guest.invalid') ? '' : email;
