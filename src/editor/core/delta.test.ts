/*
 * Checks deltas in two ways: with small fixed cases for building, composing, comparing, reading
 * and stepping through characters, and with random changes held against a far simpler model. The
 * model turns a text into a list of code units with their attributes and applies a change by
 * walking that list. Since it shares none of the composing code, a mistake there shows up as two
 * lists that differ. The random part makes a text first and then two changes that fit its length,
 * so that both can be inverted and transformed against the same text.
 */
import { describe, expect, test } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import { type Attributes, composeAttributes, invertAttributes } from './attributes.ts';
import { Delta } from './delta.ts';
import type { TextOperation } from './text_operation.ts';

/**
 * Goes through addAll(), so neighbours are joined and empty operations dropped. `new Delta([...])`
 * keeps its list exactly as given, which the tests use where the input must stay unjoined.
 */
const delta = (...operations: TextOperation[]) => new Delta().addAll(operations);
const bold = { bold: true };

describe('a growing delta', () => {
  const x = { insert: 'x' };
  test.each<[string, TextOperation[], TextOperation[]]>([
    ['joins equal inserts', [{ insert: 'ab' }, { insert: 'c' }], [{ insert: 'abc' }]],
    ['ignores what is empty', [{ insert: '' }, { retain: 0 }, { delete: 0 }], []],
    ['puts a plain insert before a delete', [{ delete: 2 }, x], [x, { delete: 2 }]],
    ['joins that insert too', [x, { delete: 2 }, x], [{ insert: 'xx' }, { delete: 2 }]],
    [
      'leaves a formatted insert behind a delete',
      [{ delete: 2 }, { ...x, attributes: bold }],
      [{ delete: 2 }, { ...x, attributes: bold }],
    ],
    [
      'keeps two equal mentions apart',
      [
        { insert: '$', attributes: { mention: { page_id: 'a' } } },
        { insert: '$', attributes: { mention: { page_id: 'a' } } },
      ],
      [
        { insert: '$', attributes: { mention: { page_id: 'a' } } },
        { insert: '$', attributes: { mention: { page_id: 'a' } } },
      ],
    ],
  ])('%s', (_, added, expected) => {
    expect(delta(...added).operations).toEqual(expected);
  });

  // The second insert joins the run "a", so a change in place would show in the old list or in its
  // entry. addAll() copies the list before it appends.
  test('never changes a list that it has handed out', () => {
    const text = delta({ insert: 'a' });
    const handedOut = text.operations;
    text.insert('b');
    expect(handedOut).toEqual([{ insert: 'a' }]);
  });
});

// A null attribute has two outcomes: on a retain it stays, because the text that it is meant for
// may still have the attribute, while on an insert it takes the attribute away and vanishes.
test.each<[string, TextOperation[], TextOperation[], TextOperation[]]>([
  ['a delete', [{ insert: 'abc' }], [{ retain: 1 }, { delete: 1 }], [{ insert: 'ac' }]],
  [
    'formatting',
    [{ insert: 'abc' }],
    [{ retain: 1 }, { retain: 1, attributes: bold }],
    [{ insert: 'a' }, { insert: 'b', attributes: bold }, { insert: 'c' }],
  ],
  [
    'a removed attribute on a change',
    [{ retain: 2, attributes: bold }],
    [{ retain: 2, attributes: { bold: null } }],
    [{ retain: 2, attributes: { bold: null } }],
  ],
  [
    'a removed attribute on a text',
    [{ insert: 'ab', attributes: bold }],
    [{ retain: 2, attributes: { bold: null } }],
    [{ insert: 'ab' }],
  ],
  ['idle retains', [{ retain: 5 }], [{ retain: 5 }], []],
  ['a delete on a retain', [{ retain: 2 }], [{ retain: 1 }, { delete: 1 }], [{ retain: 1 }, { delete: 1 }]],
])('composes %s', (_, first, second, expected) => {
  expect(new Delta(first).compose(new Delta(second)).operations).toEqual(expected);
});

// The retain runs two units past "abc". After composing, only inserts are kept, so the surplus
// retain and the delete fall away, and "abc" and "d" join into one run.
test('a text stays a text, however far a change reaches', () => {
  const text = delta({ insert: 'abc' });
  const change = new Delta([{ retain: 5 }, { insert: 'd' }, { delete: 3 }]);
  expect(text.changedBy(change).operations).toEqual([{ insert: 'abcd' }]);
});

// Changed formatting comes out as a new insert and a delete, not as a retain with attributes.
describe('the difference of two texts', () => {
  test.each<[string, TextOperation[], TextOperation[], TextOperation[]]>([
    ['equal', [{ insert: 'ab' }], [{ insert: 'ab' }], []],
    ['a letter', [{ insert: 'abc' }], [{ insert: 'abd' }], [{ retain: 2 }, { insert: 'd' }, { delete: 1 }]],
    [
      'formatting',
      [{ insert: 'ab' }],
      [{ insert: 'ab', attributes: bold }],
      [{ insert: 'ab', attributes: bold }, { delete: 2 }],
    ],
    // Both emoji begin with the same code unit.
    ['an emoji', [{ insert: 'a😀' }], [{ insert: 'a😁' }], [{ retain: 1 }, { insert: '😁' }, { delete: 2 }]],
  ])('%s', (_, before, after, expected) => {
    expect(new Delta(before).diff(new Delta(after)).operations).toEqual(expected);
  });

  // The two must differ for this: equal deltas are answered with an empty one before the check for
  // inserts.
  test('is refused for a change', () => {
    expect(() => delta({ insert: 'a' }).diff(delta({ delete: 1 }))).toThrow('diff() called ');
  });

  // The texts have 100,000 and 150,000 units, so comparing each unit with each other one would
  // take 15 billion steps.
  test('is soon found for long texts that share nothing', () => {
    const before = delta({ insert: 'ab'.repeat(50_000) });
    const after = delta({ insert: 'xyz'.repeat(50_000) });
    expect(before.compose(before.diff(after)).equals(after)).toBe(true);
  });
});

describe('stored deltas', () => {
  // Unknown items and a fractional length are skipped and empty attributes are left out, but
  // attributes that aren't an object throw.
  test('read what they know and skip the rest', () => {
    const json = [{ insert: 'a', attributes: {} }, { foo: 1 }, 7, null, { retain: 1.5 }, { delete: 2 }];
    expect(JSON.stringify(Delta.fromJson(json))).toBe('[{"insert":"a"},{"delete":2}]');
    expect(() => Delta.fromJson([{ insert: 'a', attributes: 'bold' }])).toThrow(TypeError);
  });

  // JSON.parse makes `__proto__` an own key, while a plain assignment during copying would set the
  // prototype instead. Comparing strings shows which keys are really there.
  test('take keys such as __proto__ as plain data', () => {
    const stored = '[{"insert":"a","attributes":{"__proto__":{"bold":true},"constructor":"x"}}]';
    const text = Delta.fromJson(JSON.parse(stored));
    expect(JSON.stringify(text.compose(new Delta().retain(1, { toString: 'y' })))).toBe(
      '[{"insert":"a","attributes":{"__proto__":{"bold":true},"constructor":"x","toString":"y"}}]',
    );
    // With `__proto__` taken as a prototype, the attributes would inherit bold.
    expect(text.operations[0]).not.toHaveProperty('attributes.bold');
  });
});

test('attributes compose and invert', () => {
  expect(composeAttributes({ a: 1 }, { a: null })).toBeUndefined();
  expect(composeAttributes({ a: 1 }, { a: null }, true)).toEqual({ a: null });
  expect(invertAttributes({ a: 1, b: 2 }, { a: 1, c: 3 })).toEqual({ b: 2, c: null });
  // An empty object inherits `constructor`, so the old value must be looked up among own keys
  // only; it then counts as absent and becomes null.
  expect(invertAttributes({}, { constructor: 1 })).toEqual({ constructor: null });
});

// Offsets count code units. The family takes 8 of them, from 1 to 9, and the accented e takes two,
// from 9 to 11, so a step must cross all the parts at once.
test('finds the characters that a reader sees', () => {
  const text = delta({ insert: 'a😀' });
  expect([text.prevRunePosition(0), text.prevRunePosition(3), text.nextRunePosition(1)]).toEqual([-1, 1, 3]);
  const family = delta({ insert: 'a' }, { insert: '👩‍👩‍👧' }, { insert: 'e\u0301' });
  expect([family.prevRunePosition(9), family.nextRunePosition(1), family.nextRunePosition(9)]).toEqual([
    1, 9, 11,
  ]);
});

/** The plain truth that deltas are checked against: a list of code units, each with its looks. */
type Letter = { unit: string; attributes: Attributes };

/**
 * Throws on a retain or delete, so each comparison also proves that the result is a text.
 */
const lettersOf = (text: Delta): Letter[] =>
  text.operations.flatMap((operation) => {
    if (!('insert' in operation)) throw new Error(`A text holds ${JSON.stringify(operation)}`);
    // Goes by index because spreading a string would keep the two halves of an emoji together.
    return [...Array(operation.insert.length).keys()].map((index) => ({
      unit: operation.insert[index]!,
      attributes: { ...operation.attributes },
    }));
  });

/**
 * An insert uses up no letters, a delete skips some, and what lies behind the last operation
 * stays. On "abc", retain 1 and delete 1 give "ac".
 */
function changeLetters(letters: readonly Letter[], change: Delta): Letter[] {
  let index = 0;
  const changed: Letter[] = [];
  for (const operation of change) {
    if ('insert' in operation) changed.push(...lettersOf(new Delta([operation])));
    else if ('delete' in operation) index += operation.delete;
    else {
      for (const { unit, attributes } of letters.slice(index, index + operation.retain)) {
        const looks = Object.entries({ ...attributes, ...operation.attributes }).filter(
          ([, value]) => value !== null,
        );
        changed.push({ unit, attributes: Object.fromEntries(looks) });
      }
      index += operation.retain;
    }
  }
  return [...changed, ...letters.slice(index)];
}

const looks = fc.option(fc.constantFrom<Attributes>({ a: 1 }, { b: 1 }, { a: 1, b: 2 }), { nil: undefined });
const formatting = fc.option(fc.constantFrom<Attributes>({ a: 2 }, { a: null }, { b: null, a: 1 }), {
  nil: undefined,
});
/**
 * The first two emoji share their first code unit, and the skin tone merges with an emoji before
 * it, which tempts a difference to cut inside a character.
 */
const characters = fc.string({
  unit: fc.constantFrom('a', 'b', 'c', '😀', '😁', '🏽'),
  minLength: 1,
  maxLength: 5,
});
const insert = fc.record({ insert: characters, attributes: looks });
const texts = fc.array(insert, { maxLength: 5 }).map((inserts) => new Delta().addAll(inserts));

/** A change for a text of that length. Its cuts are arbitrary fractions of what is left. */
const changesFor = (length: number): fc.Arbitrary<Delta> =>
  fc
    .array(
      fc.oneof(
        insert,
        fc.record({ retain: fc.nat(6), attributes: formatting }),
        fc.record({ delete: fc.nat(6) }),
      ),
      { maxLength: 6 },
    )
    .map((operations) => {
      const change = new Delta();
      // Counts letters of the original text, so inserts leave it alone. With 4 letters, retain 3
      // and delete 6 become retain 3 and delete 1. A delete past the end would survive composing
      // and make lettersOf() throw.
      let left = length;
      for (const operation of operations) {
        if ('insert' in operation) change.add(operation);
        else if ('delete' in operation) {
          const removed = Math.min(left, operation.delete);
          left -= removed;
          change.delete(removed);
        } else {
          const kept = Math.min(left, operation.retain);
          left -= kept;
          change.retain(kept, operation.attributes);
        }
      }
      return change;
    });

test('10,000 random pairs of changes agree with plain letters', () => {
  const cases = texts.chain((text) =>
    fc.record({
      text: fc.constant(text),
      first: changesFor(text.length),
      second: changesFor(text.length),
    }),
  );
  fc.assert(
    fc.property(cases, texts, ({ text, first, second }, other) => {
      const letters = lettersOf(text);
      const once = text.compose(first);
      expect(lettersOf(once)).toEqual(changeLetters(letters, first));

      // Taken back, the text is as it was.
      expect(lettersOf(once.compose(first.invert(text)))).toEqual(letters);

      // Whoever comes first, both orders end in the same text.
      const there = first.compose(first.transform(second, true));
      // The flags must be opposite, so that the first change wins both times. If both insert at 0,
      // x and y, either order gives "xy".
      const here = second.compose(second.transform(first, false));
      expect(lettersOf(text.compose(there))).toEqual(lettersOf(text.compose(here)));
      expect(lettersOf(text.compose(there))).toEqual(
        changeLetters(changeLetters(letters, first), first.transform(second, true)),
      );

      // A difference leads to the other text and leaves every character whole.
      const difference = text.diff(other);
      expect(lettersOf(text.compose(difference))).toEqual(lettersOf(other));
      for (const operation of difference) {
        // With the u flag a whole pair is read as one character, so only a lone half matches.
        if ('insert' in operation) expect(operation.insert).not.toMatch(/\p{Surrogate}/u);
      }
    }),
    { numRuns: 10_000 },
  );
});
