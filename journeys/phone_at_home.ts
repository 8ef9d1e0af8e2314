import { inject } from 'vitest';
import { Phone, type PhoneOptions } from './phone.ts';

/**
 * A phone on which somebody has started the app before. The app's address leads to the home screen, where
 * "Getting started" is the only page.
 */
export const phoneAtHome = (options?: PhoneOptions): Promise<Phone> =>
  Phone.unpack(options, inject('profileAtHome'));
