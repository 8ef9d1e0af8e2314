/*
 * Times single letters going into a Delta, once into one plain run and once into a thousand runs
 * of alternating format. Each letter is composed into the result of the one before, so the text
 * grows by 2,000 characters in a round.
 */
import { Delta } from '~/editor/core/delta.ts';
import { type Measurement, median } from './measurement.ts';

const typed = 2_000;

/** Microseconds for each letter typed somewhere into the text, one after the other. */
function typeInto(text: Delta): number {
  return median(
    Array.from({ length: 9 }, () => {
      let current = text;
      const start = performance.now();
      for (let count = 0; count < typed; count++) {
        // Taken from the current length, so it stays inside the growing text: the third letter
        // goes to 15,838 % 10,002 = 5,836.
        const place = (count * 7919) % current.length;
        current = current.compose(new Delta().retain(place).insert('x'));
      }
      return ((performance.now() - start) * 1000) / typed;
    }),
  );
}

export default async function measureDelta(): Promise<Measurement[]> {
  const words = 'ten words '.repeat(1_000);
  const plain = new Delta().insert(words);
  const formatted = new Delta();
  for (let at = 0; at < words.length; at += 10) {
    // Pieces at 0, 20, 40 are plain and those at 10, 30, 50 bold, so no two neighbours can merge.
    formatted.insert(words.slice(at, at + 10), at % 20 ? { bold: true } : null);
  }
  return [
    { name: 'a letter into 10,000 plain characters', value: typeInto(plain), unit: 'µs' },
    { name: 'a letter into 10,000 characters of 1,000 looks', value: typeInto(formatted), unit: 'µs' },
  ];
}
