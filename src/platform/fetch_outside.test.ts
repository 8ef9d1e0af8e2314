/*
 * Checks which addresses `isPublicAddress` accepts by their text alone.
 */
import { expect, test } from 'vitest';
import { isPublicAddress } from './fetch_outside.ts';

test.each([
  'https://example.com/a',
  'http://10.example.com',
  'https://8.8.8.8',
  'https://172.32.0.1',
  'https://[2606:4700::1111]/',
])('%s is a page of the public web', (address) => expect(isPublicAddress(address)).toBe(true));

test.each([
  'file:///etc/passwd',
  'ftp://example.com',
  'example.com',
  'http://localhost:4173',
  'http://router/',
  'http://nas.local',
  'http://nas.local.',
  'http://127.1',
  'http://0x7f000001',
  'http://2130706433',
  'http://10.0.0.138',
  'http://172.16.0.1',
  'http://192.168.1.1',
  'http://169.254.169.254/latest',
  'http://[::1]',
  'http://[::ffff:192.168.1.1]',
  'http://[fd00::1]',
  'http://[fe80::1]',
])('%s isn’t', (address) => expect(isPublicAddress(address)).toBe(false));
