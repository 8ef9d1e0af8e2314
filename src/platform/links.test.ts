/*
 * Two tables pin down how free text becomes an address: the first what may be opened and in which
 * exact form, the second the stricter question of what counts as a link somebody meant to give.
 */
import { expect, test } from 'vitest';
import { isLinkAddress, toOpenableAddress } from './links.ts';

// "JavaScript:1" has a digit after the colon, so it is read as a host with port 1. "+49 (0)30
// 123-4567" loses its "(0)" and then its separators.
test.each([
  ['https://a.org/x?y#z', 'https://a.org/x?y#z'],
  ['HTTP://a.org', 'http://a.org/'],
  [' a.org/x ', 'http://a.org/x'],
  ['localhost:8000/x', 'http://localhost:8000/x'],
  ['mailto:ada@a.org', 'mailto:ada@a.org'],
  ['tel:+49123', 'tel:+49123'],
  ['tel:110', 'tel:110'],
  ['ada@a.org', 'mailto:ada@a.org'],
  ['ada@a.org/x', 'http://ada@a.org/x'],
  ['http://ada@a.org', 'http://ada@a.org/'],
  ['a.org/@ada', 'http://a.org/@ada'],
  ['+351 912 345 678', 'tel:+351912345678'],
  ['+49 (0)30 123-4567', 'tel:+49301234567'],
  ['912 345 678', 'tel:912345678'],
  ['(415) 555-2671', 'tel:4155552671'],
  ['01.23.45.67.89', 'tel:0123456789'],
  ['192.168.100.100', 'http://192.168.100.100/'],
  ['javascript:alert(1)', undefined],
  ['java\nscript:alert(1)', undefined],
  ['\u0001javascript:alert(1)', undefined],
  ['JavaScript:1', 'http://javascript:1/'],
  ['data:text/html,<script>', undefined],
  ['file:///etc/passwd', undefined],
  ['blob:https://a.org/1', undefined],
  ['intent://scan/#Intent;end', undefined],
  ['', undefined],
  ['http://', undefined],
  ['two words', undefined],
])('"%s" opens %s', (text, address) => {
  expect(toOpenableAddress(text)).toBe(address);
});

test.each([
  ['https://intranet/x', true],
  ['a.org', true],
  ['[::1]:8000', true],
  ['localhost', true],
  ['192.168.1.1:80/x', true],
  ['пример.рф', true],
  ['3', false],
  ['12.50', false],
  ['1.200,50', false],
  ['mailto:ada@a.org', true],
  ['ada@a.org', true],
  ['+351 912 345 678', true],
  ['1234567890', false],
  ['2026-05-12', false],
  ['01.02.2026', false],
  ['plan', false],
  ['javascript:alert(1)', false],
  [`a.org/${'x'.repeat(2083)}`, false],
])('whether somebody who is asked for a link may give "%s": %s', (text, isLink) => {
  expect(isLinkAddress(text)).toBe(isLink);
});
