import type { NodeJson } from '~/editor/core/node.ts';
import { standsForObject } from '~/editor/core/text_object.ts';

/**
 * Returns a function that replaces a text by the places of its words among the letters of the page. So a copy holds
 * each word once, and a word that is deleted in the draft of a mail is gone. A text that the page doesn't show stays.
 */
export function placesIn(letters: string): (text: string) => string | readonly string[] {
  let end = 0;
  return (text) => {
    let last = end;
    const places: string[] = [];
    for (const line of text.split('\n')) {
      const own = line.replace(/\s+/g, '');
      const ahead = letters.indexOf(own, last);
      const at = ahead < 0 ? letters.indexOf(own) : ahead;
      if (at < 0) return text;
      // How far it is from the last one, and the line with the length of each word in its place.
      places.push(`${at - last}:${line.replace(/\S+/g, ({ length }) => `${length}`)}`);
      last = at + own.length;
    }
    end = last;
    return places;
  };
}

/** Turns the places into texts again. Throws when they ask for more letters than the page has, as forged ones could. */
export function textsAt(letters: string): (places: unknown) => unknown {
  let end = 0;
  let left = letters.length;
  const lineAt = (place: unknown): string => {
    const [, distance, line = ''] = /^(-?\d+):([\s\d]*)$/.exec(String(place))!;
    end += Number(distance);
    return line.replace(/\d+/g, (length) => {
      const word = letters.slice(end, end + Number(length));
      end += word.length;
      left -= word.length;
      if (left < 0) throw new RangeError('A copy asks for more words than it shows.');
      return word;
    });
  };
  return (places) => (Array.isArray(places) ? places.map(lineAt).join('\n') : places);
}

/** The block with all its texts turned into something else, one after the other. */
export function withTexts<Text>(block: NodeJson, turn: (text: Text) => unknown): NodeJson {
  const { data, children } = block;
  const turnRun = (run: { insert: Text; attributes?: object }) =>
    standsForObject(run.attributes as never) ? run : { ...run, insert: turn(run.insert) };
  return {
    ...block,
    ...(Array.isArray(data?.delta) && { data: { ...data, delta: data.delta.map(turnRun) } }),
    ...(children && { children: children.map((child) => withTexts(child, turn)) }),
  };
}
