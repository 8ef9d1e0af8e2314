import { services } from '~/base/services.ts';
import { WebCopies } from '../web_copies.ts';
import { pictureAccessKey } from './picture_access.ts';
import { pictureDatabase } from './picture_database.ts';
import { largestPicture } from './picture_limits.ts';

const copies = new WebCopies<Blob>(pictureDatabase, 'kept', 200);

/** What only one account may see is found by that one alone. */
async function nameOf(address: string): Promise<string> {
  const access = await services.get(pictureAccessKey)(new URL(address));
  return access ? `${access.account} ${address}` : address;
}

/** The copy of a picture from the web that is still good. */
export const findKeptPicture = async (address: string): Promise<Blob | undefined> =>
  copies.find(await nameOf(address));

export async function keepPicture(address: string, content: Blob, askedAt = Date.now()): Promise<void> {
  if (content.size <= largestPicture) await copies.keep(await nameOf(address), content, askedAt);
}

export const forgetKeptPictures = (): Promise<void> => copies.clear();
