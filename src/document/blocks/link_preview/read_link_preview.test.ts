/*
 * Runs readLinkPreview on small pieces of HTML, each with the preview expected from it; fields not
 * found must be null, not empty texts.
 */
import { expect, test } from 'vitest';
import { readLinkPreview } from './read_link_preview.ts';

/**
 * Relative picture addresses resolve against this one: ../wall.png leaves /plan/ and becomes
 * /wall.png at the root.
 */
const address = 'https://northroom.studio/plan/today';
const nothing = { title: null, description: null, imageUrl: null };

test.each([
  [
    'what it tells others',
    `<title>Plan</title><meta property="og:title" content="North room,&#10; by the wall">
     <meta name="description" content="Sizes"><meta property="og:image" content="../wall.png">`,
    { title: 'North room, by the wall', description: 'Sizes', imageUrl: 'https://northroom.studio/wall.png' },
  ],
  [
    'its title alone',
    '<!-- <title>no</title> --><title>\n a &lt;b&gt; </title>',
    { ...nothing, title: 'a <b>' },
  ],
  [
    'no picture that is none of the web',
    '<meta property="og:image" content="javascript:alert(1)"><meta name="og:title" content=" ">',
    nothing,
  ],
  ['nothing that stands in its text', '<body><svg><title>Menu</title></svg>', nothing],
  ['nothing', '', nothing],
])('a page shows %s', (_, html, expected) => {
  expect(readLinkPreview(html, address)).toEqual(expected);
});
