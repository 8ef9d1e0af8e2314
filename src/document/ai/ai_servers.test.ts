/*
 * Pins down which addresses may be sent a key: https ones, and plain http only on the machine
 * itself. Accepted ones end in a single slash.
 */
import { expect, test } from 'vitest';
import { serverAddress } from './ai_servers.ts';

// Names that merely begin like a local host are refused.
test.each([
  ['https://ai.example', 'https://ai.example/'],
  ['https://ai.example:8443/models//', 'https://ai.example:8443/models/'],
  ['http://localhost:8080', 'http://localhost:8080/'],
  ['http://127.0.0.1:8080/', 'http://127.0.0.1:8080/'],
  ['http://[::1]:8080', 'http://[::1]:8080/'],
  ['http://ai.example', undefined],
  ['http://127.0.0.1.example', undefined],
  ['http://localhost.example', undefined],
  ['ftp://localhost', undefined],
  ['ai.example', undefined],
  ['', undefined],
  [undefined, undefined],
])('a key goes to %s at %s', (text, address) => {
  expect(serverAddress(text)).toBe(address);
});
