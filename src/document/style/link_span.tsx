import { useEffect, useRef } from 'react';
import { useStore } from '~/base/react.ts';
import { linkAround, openUrl } from '~/editor/commands/link_commands.ts';
import { attributeOf } from '~/editor/core/attributes.ts';
import { isCollapsed, selectionEquals } from '~/editor/core/selection.ts';
import type { TextRun } from '~/editor/services/blocks/editor_style.ts';
import { useEditorState } from '~/editor/services/editor_context.ts';
import { doubleTapWindow } from '~/editor/services/selection/tap_count.ts';
import { toOpenableAddress } from '~/platform/links.ts';
import { isWide } from '~/ui_kit/wide/is_wide.ts';
import { writingPlaceIn } from '../blocks/writing_place.ts';
import { showLink } from '../toolbar/link_sheet.tsx';

/** Draws a run that leads somewhere; the others are left to the editor. */
export function linkSpan(run: TextRun) {
  const address = attributeOf(run.insert.attributes, 'href');
  return typeof address === 'string' ? <LinkSpan run={run} address={address} /> : undefined;
}

/**
 * Who reads opens the link with a tap. Who writes is shown what it is, and can change it. In a wide window a click
 * shows it to both, and a double click opens it.
 */
function LinkSpan({ run: { node, offset, insert, style }, address }: { run: TextRun; address: string }) {
  const state = useEditorState();
  const isReading = useStore(writingPlaceIn(state), ({ isWriting }) => !isWriting);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  /** Another tap may follow, which selects the word or opens the link: until then, nobody knows what is meant. */
  const showSoon = () => {
    const { selection } = state;
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      const link = selectionEquals(state.selection, selection) && linkAround(node, offset);
      if (link) void showLink(state, link);
    }, doubleTapWindow);
  };
  const isShownToAll = () => isWide() && state.editable;
  const openAtSecond = () => {
    if (!isShownToAll()) return;
    clearTimeout(timer.current);
    openUrl(address);
  };
  if (isReading) {
    return (
      <a
        href={toOpenableAddress(address)}
        style={style}
        onClick={(event) => {
          event.preventDefault();
          if (!isShownToAll() || event.ctrlKey || event.metaKey) openUrl(address);
          else if (event.detail < 2) showSoon();
        }}
        onDoubleClick={openAtSecond}
      >
        {insert.insert}
      </a>
    );
  }
  const show = (event: { ctrlKey: boolean; metaKey: boolean }) => {
    if (event.ctrlKey || event.metaKey) return openUrl(address);
    // A long tap selects words, and so does a second one.
    if (state.selection && isCollapsed(state.selection)) showSoon();
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: with keys, the toolbar's link button does the same
    // biome-ignore lint/a11y/useKeyWithClickEvents: with keys, the toolbar's link button does the same
    <span
      style={style}
      onClick={show}
      onDoubleClick={openAtSecond}
      // The editor has taken a finger's tap, of which no click comes. It leaves alone what scrolls.
      onTouchEnd={(event) => event.defaultPrevented && show(event)}
    >
      {insert.insert}
    </span>
  );
}
