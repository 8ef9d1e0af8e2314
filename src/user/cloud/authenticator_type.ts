/** Who keeps the accounts. A type is stored as its place in this list, which therefore never changes. */
export const authenticatorTypes = [
  'local',
  'supabase',
  'velquistCloud',
  'velquistCloudSelfHost',
  'velquistCloudDevelop',
] as const;

export type AuthenticatorType = (typeof authenticatorTypes)[number];
