import { type ComponentProps, StrictMode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { vi } from 'vitest';
import { cdp } from 'vitest/browser';
import { blockComponentBuilderMap } from '~/document/blocks/block_component_builder_map.ts';
import { blockTypes } from '~/document/blocks/block_types.ts';
import { textObjects } from '~/document/mentions/text_objects.ts';
import { documentFromJson } from '~/editor/core/document.ts';
import { EditorState } from '~/editor/core/editor_state.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import { applyTheme } from '~/ui_kit/theme/apply_theme.ts';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';
import { EditorServiceKeys } from '../editor_service_keys.ts';
import type { Point } from '../geometry/editor_geometry.ts';
import { EditorWidget } from '../view/editor_widget.tsx';

/** An editor that fills the page of a test. */
export function showEditor(
  blocks: readonly NodeJson[],
  props: Partial<ComponentProps<typeof EditorWidget>> = {},
) {
  applyTheme(defaultTheme, 'light');
  const state = new EditorState(documentFromJson({ document: { type: 'page', children: blocks } }), {
    blockTypes,
    textObjects,
  });
  const place = document.body.appendChild(document.createElement('div'));
  place.style.cssText = 'position: fixed; inset: 0; overflow: auto; background: var(--page)';
  const root = createRoot(place);
  flushSync(() =>
    root.render(
      <StrictMode>
        <EditorWidget
          editorState={state}
          name="Studio move"
          blockComponentBuilders={blockComponentBuilderMap}
          {...props}
        />
      </StrictMode>,
    ),
  );
  return {
    /** The page around the editor. It scrolls when the editor doesn't. */
    place,
    state,
    geometry: state.services.get(EditorServiceKeys.geometry)!,
    scroll: state.services.get(EditorServiceKeys.scrollService)!,
    close: () => {
      root.unmount();
      place.remove();
      state.dispose();
    },
  };
}

/** What is drawn shows also while time stands still. */
const { setTimeout } = globalThis;
export const nextFrame = () => new Promise<void>((shown) => requestAnimationFrame(() => setTimeout(shown)));

/**
 * From here on the page's time goes by only in `pass`: on a busy machine a tap would become a long press.
 * Ends with `vi.useRealTimers()`.
 */
export const stopTime = () => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
export const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);

const send = (method: string, parameters: object) =>
  (cdp() as unknown as { send: (method: string, parameters: object) => Promise<void> }).send(
    method,
    parameters,
  );

/** The browser counts from the whole page, which holds the test in a frame and may draw it smaller. */
function inWholePage({ x, y }: Point): Point {
  const frame = window.frameElement?.getBoundingClientRect();
  if (!frame) return { x, y };
  const scale = frame.width / window.innerWidth;
  return { x: frame.left + x * scale, y: frame.top + y * scale };
}

const touch = (type: string, at?: Point, time = Date.now()) =>
  send('Input.dispatchTouchEvent', {
    type,
    touchPoints: at ? [inWholePage(at)] : [],
    timestamp: time / 1000,
  });

/** A real finger. */
export const finger = {
  down: (at: Point) => touch('touchStart', at),
  move: (to: Point) => touch('touchMove', to),
  up: () => touch('touchEnd'),
  /** Several taps come after these times, however long the test itself takes. */
  async tap(at: Point, times: readonly number[] = [0]) {
    // While the session is being opened, the second message can overtake the first.
    await send('Input.setIgnoreInputEvents', { ignore: false });
    const start = Date.now();
    for (const time of times) {
      await Promise.all([
        touch('touchStart', at, start + time),
        touch('touchEnd', undefined, start + time + 20),
      ]);
    }
  },
  async drag(from: Point, to: Point) {
    await finger.down(from);
    for (const part of [0.25, 0.5, 0.75, 1]) {
      await finger.move({ x: from.x + (to.x - from.x) * part, y: from.y + (to.y - from.y) * part });
    }
    await nextFrame();
  },
};

interface Press {
  shift?: boolean;
  time?: number;
  button?: 'left' | 'right';
}

/** A real mouse. Clicks that belong together are told their times, however long the test itself takes. */
export const mouse = {
  send: (type: string, at: Point, { shift = false, time = Date.now(), button = 'left' }: Press = {}) =>
    send('Input.dispatchMouseEvent', {
      type,
      ...inWholePage(at),
      button,
      buttons: type === 'mouseReleased' ? 0 : button === 'left' ? 1 : 2,
      clickCount: 1,
      modifiers: shift ? 8 : 0,
      timestamp: time / 1000,
    }),
  async click(at: Point, options?: Press) {
    await mouse.send('mousePressed', at, options);
    await mouse.send('mouseReleased', at, options);
  },
  async drag(from: Point, to: Point, options?: { time?: number }) {
    await mouse.send('mousePressed', from, options);
    await mouse.send('mouseMoved', { x: (from.x + to.x) / 2, y: (from.y + to.y) / 2 });
    await mouse.send('mouseMoved', to);
    await mouse.send('mouseReleased', to);
  },
};
