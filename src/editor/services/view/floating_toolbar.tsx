import { type ReactNode, useEffect, useRef, useState } from 'react';
import { useStore } from '~/base/react.ts';
import { useEditorView } from '../editor_context.ts';
import { FloatingToolbarService } from '../selection/floating_toolbar_service.ts';

/** Draws the toolbar beside the line of text that `anchor` surrounds in the window. */
export type FloatingToolbarBuilder = (toolbar: {
  anchor: DOMRect;
  hide: () => void;
  /** An edit hides it. One that only changes looks may bring it back at once, for the next. */
  stay: () => void;
}) => ReactNode;

/** Shows a toolbar a moment after the user has selected something. */
export function FloatingToolbar({ build }: { build: FloatingToolbarBuilder }) {
  const { state, geometry, selection } = useEditorView();
  const place = useRef<HTMLDivElement>(null);
  const [service] = useState(() => new FloatingToolbarService(state, geometry, selection));
  useEffect(() => service.attach(place.current!.parentElement!), [service]);
  const anchor = useStore(service.anchor);
  return (
    <div ref={place} data-text-tools>
      {anchor && build({ anchor, hide: service.hide, stay: service.show })}
    </div>
  );
}
