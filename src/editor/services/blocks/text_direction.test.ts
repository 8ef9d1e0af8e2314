/*
 * Runs `resolveTextDirection` over a table of nodes, each with what surrounds it and the direction
 * expected. The node is the last block of a page or the paragraph in its last cell, so that the
 * function has siblings or a parent to walk back to. No case says that another block is drawn, so
 * the directions of those before it come from their attributes and words.
 */
import { expect, test } from 'vitest';
import { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { type DirectionSurroundings, resolveTextDirection } from './text_direction.ts';

/**
 * The page is there to give the last child its `previous` and `parent`. At least one child is
 * needed, as the `!` takes it for granted.
 */
const inPage = (...children: Node[]) => new Node({ type: 'page', children }).childAt(children.length - 1)!;
const text = (words: string, textDirection?: string) => paragraphNode({ text: words, textDirection });

test.each<[string, Node, Partial<DirectionSurroundings>, 'ltr' | 'rtl']>([
  ['what the block says holds, whatever it is written in', inPage(text('Latin', 'rtl')), {}, 'rtl'],
  ['the first letter decides', inPage(text('… «שלום» hello', 'auto')), {}, 'rtl'],
  ['digits don’t decide', inPage(text('123 שלום', 'auto')), {}, 'rtl'],
  ['digits of any script don’t decide', inPage(text('۱۲ hello', 'auto')), {}, 'ltr'],
  [
    'signs and emoji go on as the block before',
    inPage(text('שלום', 'auto'), text('❤️ !?', 'auto')),
    {},
    'rtl',
  ],
  ['an empty block goes on as the one before it', inPage(text('a', 'rtl'), text('', 'auto')), {}, 'rtl'],
  [
    'also while none of those before it is drawn yet',
    inPage(text('hello', 'auto'), text('שלום', 'auto'), text('', 'auto'), text('❤️', 'auto')),
    {},
    'rtl',
  ],
  [
    'but not as code, which always runs to the right',
    inPage(text('שלום', 'auto'), text('a = 1', 'auto'), text('', 'auto')),
    { isCode: (node) => node.delta?.toPlainText() === 'a = 1' },
    'rtl',
  ],
  [
    'nor as a picture, which has no direction',
    inPage(text('שלום', 'auto'), new Node({ type: 'image' }), text('', 'auto')),
    {},
    'rtl',
  ],
  [
    'code runs to the right also below a comment that doesn’t',
    inPage(text('# שלום\na = 1', 'auto')),
    { isCode: () => true },
    'ltr',
  ],
  [
    'a number in a cell stands as the words in the one before it',
    inPage(
      new Node({ type: 'cell', children: [text('שלום', 'auto')] }),
      new Node({ type: 'cell', children: [text('3', 'auto')] }),
    ).childAt(0)!,
    { defaultDirection: 'auto' },
    'rtl',
  ],
  [
    'the app’s default holds for blocks that say nothing',
    inPage(text('a')),
    { defaultDirection: 'rtl' },
    'rtl',
  ],
  ['a default may be auto too', inPage(text('عربي')), { defaultDirection: 'auto' }, 'rtl'],
  [
    'without any word the app’s own direction holds',
    inPage(text('Latin')),
    { layoutDirection: 'rtl' },
    'rtl',
  ],
])('%s', (_, node, surroundings, direction) => {
  // The app runs to the right unless a case says otherwise, so an expected 'rtl' can't come from
  // the last fallback by accident: it has to come from an attribute, a letter or the case's own
  // surroundings.
  const around: DirectionSurroundings = {
    layoutDirection: 'ltr',
    drawnDirection: () => null,
    ...surroundings,
  };
  expect(resolveTextDirection(node, around)).toBe(direction);
});
