import { ServiceKey } from '~/base/services.ts';

/** What lets the person who is signed in see the pictures of a site; undefined where nothing is needed. */
export type PictureAccess = (address: URL) => Promise<
  | {
      /** Names the account on this device. */
      readonly account: string;
      readonly headers: { readonly Authorization: string };
    }
  | undefined
>;

export const pictureAccessKey = new ServiceKey<PictureAccess>('PictureAccess', {
  make: () => async () => undefined,
});
