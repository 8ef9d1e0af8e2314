import { useEffect, useRef, useState } from 'react';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { standsForObject } from '~/editor/core/text_object.ts';
import { attributesOf, isInsert } from '~/editor/core/text_operation.ts';
import { Told } from '~/ui_kit/elements/told.tsx';

interface Place {
  readonly node: Node;
  readonly offset: number;
}

const placeIn = (state: EditorState): Place | null => {
  const node = state.selection && state.getNodeAtPath(state.selection.end.path);
  return node && { node, offset: state.selection!.end.offset };
};

/** The words of mentions, dates and formulas that the caret has passed, or of all in a text that it has entered. */
function objectsBetween(state: EditorState, before: Place | null, { node, offset }: Place): string[] {
  const { delta } = node;
  if (!delta?.operations.some((operation) => standsForObject(attributesOf(operation)))) return [];
  const passed =
    before?.node.id === node.id
      ? delta.slice(Math.min(before.offset, offset), Math.max(before.offset, offset))
      : delta;
  return state.blockTypes
    .inWords(passed)
    .operations.filter(isInsert)
    .filter(({ attributes }) => standsForObject(attributes))
    .map(({ insert }) => insert);
}

/**
 * A page, a date or a formula in a text is a single sign in the field that has the keys, and a screen reader passes
 * over it. So its words are said when the caret comes past, and when it comes into the text.
 */
export function ObjectsReadOut({ state }: { state: EditorState }) {
  const [said, say] = useState({ words: '', count: 0 });
  const last = useRef<Place>(null);
  useEffect(
    () =>
      state.selectionNotifier.subscribe(() => {
        const place = placeIn(state);
        const words = place ? objectsBetween(state, last.current, place).join(', ') : '';
        last.current = place;
        say((said) => (words || said.words ? { words, count: said.count + 1 } : said));
      }),
    [state],
  );
  // The same words again are said again only as another element.
  return <Told>{said.words && <span key={said.count}>{said.words}</span>}</Told>;
}
