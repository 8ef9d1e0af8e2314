/*
 * Checks which addresses in a text become links, where each link ends, and that no letter of the
 * text is lost.
 */
import { expect, test } from 'vitest';
import { attributeOf } from '~/editor/core/attributes.ts';
import { isInsert } from '~/editor/core/text_operation.ts';
import { linkedText } from './linked_text.ts';

/**
 * Stretches without an `href` yield an empty list, which `flatMap` drops.
 */
const linksIn = (text: string) =>
  linkedText(text)
    .operations.filter(isInsert)
    .flatMap(({ attributes }) => attributeOf(attributes, 'href') ?? []);

const planet = 'https://e.example/Mercury_(planet)';
/**
 * Its last dot stays in the link because the text holds nothing else but white space, which
 * `onlyAddressIn` trims.
 */
const capital = 'https://e.example/Washington,_D.C.';

test.each<[string, string[]]>([
  [planet, [planet]],
  [` ${capital}\n`, [capital]],
  [`Read ${planet}.`, [planet]],
  [`(as in ${planet}) or (${planet}, ${planet})`, [planet, planet, planet]],
  [`Is it [https://x.example/a]? No: "https://x.example/b"!`, ['https://x.example/a', 'https://x.example/b']],
  ['https://x.example,', ['https://x.example']],
  ['https://x.example).', ['https://x.example']],
  ['https://[::1]/', ['https://[::1]/']],
  ['http://', []],
])('%s', (text, links) => {
  expect(linksIn(text)).toEqual(links);
  // Signs cut from a link's end must still follow it as plain text.
  expect(linkedText(text).toPlainText()).toBe(text);
});
