import { describe, expect, test } from 'vitest';
import { Bloc } from './bloc.ts';
import { equals } from './equals.ts';
import { moveTo } from './move_to.ts';
import { makeFailure, makeSuccess } from './result.ts';
import { ServiceKey, ServiceRegistry } from './services.ts';
import { textOf } from './text_of.ts';

type CountEvent = { type: 'add'; by: number; after?: Promise<void> } | { type: 'fail' };

class CountBloc extends Bloc<CountEvent, { count: number }> {
  readonly released: string[] = [];
  constructor() {
    super({ count: 0 });
    this.onClose(async () => {
      await Promise.resolve();
      this.released.push('first');
    });
    this.onClose(() => void this.released.push('second'));
  }
  protected override async handle(event: CountEvent) {
    if (event.type === 'fail') throw new Error('expected by the test');
    await event.after;
    this.emit({ count: this.state.count + event.by });
  }
}

describe('Bloc', () => {
  test('a later event is not held up by an earlier one that waits', async () => {
    const bloc = new CountBloc();
    const seen: number[] = [];
    bloc.subscribe((state) => seen.push(state.count));
    let open = () => {};
    bloc.add({ type: 'add', by: 1, after: new Promise((done) => (open = done)) });
    bloc.add({ type: 'add', by: 10 });
    await Promise.resolve();
    expect(seen).toEqual([10]);
    open();
    await expect.poll(() => seen).toEqual([10, 11]);
  });

  test('an equal state is not emitted, and nothing after the close', async () => {
    const bloc = new CountBloc();
    let emitted = 0;
    bloc.subscribe(() => emitted++);
    bloc.add({ type: 'add', by: 0 });
    let open = () => {};
    bloc.add({ type: 'add', by: 5, after: new Promise((done) => (open = done)) });
    await bloc.close();
    open();
    await new Promise((done) => setTimeout(done));
    expect(emitted).toBe(0);
    expect(bloc.state).toEqual({ count: 0 });
    expect(bloc.released).toEqual(['first', 'second']);
  });
});

test('a service that can’t end keeps no other from it, nor the next start', async () => {
  const registry = new ServiceRegistry();
  const [first, second] = [new ServiceKey<object>('First'), new ServiceKey<object>('Second')];
  const ended: string[] = [];
  registry.register(
    first,
    () => ({}),
    () => Promise.reject(new Error('gone')),
  );
  registry.register(
    second,
    () => ({}),
    () => void ended.push('second'),
  );
  const before = [registry.get(first), registry.get(second)];
  expect(await registry.reset()).toEqual([new Error('gone')]);
  expect(ended).toEqual(['second']);
  expect(registry.has(first)).toBe(false);
  registry.register(first, () => ({}));
  expect(registry.get(first)).not.toBe(before[0]);
});

test.each([
  [{ a: [1, { b: 'x' }] }, { a: [1, { b: 'x' }] }, true],
  [{ a: 1, b: undefined }, { a: 1 }, true],
  [{ a: 1 }, { a: 1, b: null }, false],
  [[1, 2], [2, 1], false],
  [[], {}, false],
  [new Set([[1], [2]]), new Set([[2], [1]]), true],
  [new Map([['k', [1]]]), new Map([['k', [2]]]), false],
  [new Uint8Array([1, 2]), new Uint8Array([1, 2]), true],
  [makeSuccess(1), makeFailure(1), false],
  [new CountBloc(), new CountBloc(), false],
])('equals(%o, %o) is %s', (a, b, expected) => {
  expect(equals(a, b)).toBe(expected);
  expect(equals(b, a)).toBe(expected);
});

test('the text form masks secrets at every depth and shows the rest', () => {
  const profile = { $typeName: 'UserProfilePB', name: 'Ada', token: 'abc', openaiKey: '' };
  const text = textOf(makeFailure({ type: 'signedIn', profile, rows: [1, null], bytes: new Uint8Array(3) }));
  expect(text).toBe(
    'Right(signedIn(profile: UserProfilePB(name: Ada, token: •••, openaiKey: ), rows: [1, null], bytes: 3 bytes))',
  );
});

test('the text form of an error tells its kind and place, and nothing that its message quotes', () => {
  const error = new RangeError('I was\n  at home');
  expect(textOf(error)).toMatch(/^RangeError\s+at .*base.test/);
  // As Safari and Firefox have it.
  error.stack = 'reach@app.js:1:2';
  expect(textOf({ error })).toBe('(error: RangeError reach@app.js:1:2)');
});

test.each([
  [0, 2, 'BCA'],
  [2, 0, 'CAB'],
  [1, 1, 'ABC'],
  [7, 0, 'ABC'],
])('moving the item at %i to %i gives %s', (from, to, expected) => {
  expect(moveTo([...'ABC'], from, to).join('')).toBe(expected);
});
