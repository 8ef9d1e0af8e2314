import { useSyncExternalStore } from 'react';
import { openUrl } from '~/editor/commands/link_commands.ts';
import { attributeOf } from '~/editor/core/attributes.ts';
import type { TextRun } from '~/editor/services/blocks/editor_style.ts';
import { useEditorState } from '~/editor/services/editor_context.ts';
import { toOpenableAddress } from '~/platform/links.ts';

/** Draws a run that leads somewhere; the others are left to the editor. */
export function linkSpan(run: TextRun) {
  const address = attributeOf(run.insert.attributes, 'href');
  return typeof address === 'string' ? <LinkSpan run={run} address={address} /> : undefined;
}

/** Who reads opens the link with a tap. Who writes puts the caret in it, as in any other text. */
function LinkSpan({ run: { insert, style }, address }: { run: TextRun; address: string }) {
  const state = useEditorState();
  const isReading = useSyncExternalStore(state.selectionNotifier.subscribe, () => !state.selection);
  if (!isReading) return <span style={style}>{insert.insert}</span>;
  return (
    <a
      href={toOpenableAddress(address)}
      style={style}
      onClick={(event) => {
        event.preventDefault();
        openUrl(address);
      }}
    >
      {insert.insert}
    </a>
  );
}
