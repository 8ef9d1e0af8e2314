import { expect, test } from 'vitest';
import { validateCloudURL } from './validate_cloud_url.ts';

test.each([
  ['https://h.org', 'https://h.org'],
  [' HTTPS://h.org:8443/api/ ', 'HTTPS://h.org:8443/api'],
  ['http://localhost:8000', 'http://localhost:8000'],
  ['http://127.0.0.1/', 'http://127.0.0.1'],
  ['', 'Enter one'],
  [' / ', 'Enter one'],
  ['h.org', 'The address must begin with http:// or https://'],
  ['https://h.org//', 'https://h.org'],
  ['https://my server.org', 'no spaces'],
  ['https://h.org/a b', 'no spaces'],
  ['ftp://h.org', 'The address must begin with http:// or https://'],
  ['https://', 'not complete'],
  ['https://me:pw@h.org', 'password'],
  ['https://me@h.org', 'password'],
  ['http://far.example', 'https'],
  ['http://127.0.0.1.far.example', 'https'],
])('"%s" gives "%s"', (text, expected) => {
  const result = validateCloudURL(text, 'Enter one');
  // One column serves both outcomes; a fragment is enough, so the sentences can be reworded around
  // it.
  expect(result.kind === 'success' ? result.value : result.failure).toContain(expected);
});
