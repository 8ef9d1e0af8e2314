/*
 * Draws the layers of a `PageStack`: the tabs' pages inside the shell, then whatever covers the
 * tabs. `StackHost` makes the stack and hands it to `Stack`, which draws again as `useStore`
 * reports changes and works out what is covered and what is inert. Each `LayerView` gives its
 * content callbacks into the stack through `LayerContext`, so what a page reports, such as the end
 * of its motion, returns as the next state to draw. Keys and focus are handled beside this, by
 * effects that read the stack.
 */
import { useContext, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useStore } from '~/base/react.ts';
import { logError } from '~/bridge/log.ts';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { isKeyboardCalled } from '~/platform/call_keyboard.ts';
import { MessageBar } from '../message_bar/message_bar.tsx';
import { type Beginning, beginAt, followBeginning } from './beginning.ts';
import { setCurrentStack } from './current_stack.ts';
import { keepFocus } from './focus_place.ts';
import { followKeyWalk } from './key_walk.ts';
import type { KeptValue, Layer } from './layer.ts';
import { followTaps } from './own_taps.ts';
import { PageStack } from './page_stack.ts';
import { followRestingMouse } from './resting_mouse.ts';
import type { RouteTable } from './route_table.ts';
import { ignoreSaveKey } from './save_key.ts';
import { followScrollKeys } from './scroll_keys.ts';
import styles from './stack_host.module.css';
import type { Phase, ShownLayer } from './stack_state.ts';
import { useMotion } from './use_motion.ts';
import { LayerContext, LayerPlaceContext } from './use_page.ts';

/** Draws everything that is open. The app has one; it is made once and keeps its first route table. */
export function StackHost({ table }: { table: RouteTable }) {
  const [stack, setStack] = useState<PageStack>();
  // The first drawing has no stack yet and shows only the message bar. As a layout effect, this
  // sets the stack before the browser paints. With a new table, the old stack is disposed of
  // before the next is made.
  useLayoutEffect(() => {
    const made = new PageStack(table);
    setCurrentStack(made);
    setStack(made);
    return () => {
      made.dispose();
      setCurrentStack(undefined);
    };
  }, [table]);
  return (
    <div className={styles.host}>
      {stack && <Stack stack={stack} />}
      <MessageBar />
    </div>
  );
}

function Stack({ stack }: { stack: PageStack }) {
  const { tab, tabs, layers } = useStore(stack);
  useEscape(stack);
  useFocusReturn(stack);
  useEffect(() => followTaps(stack), [stack]);
  useEffect(followKeyWalk, []);
  useEffect(keepFocus, []);
  useEffect(ignoreSaveKey, []);
  useEffect(followScrollKeys, []);
  useEffect(followMouse, []);
  useEffect(followRestingMouse, []);
  const { top, inReach } = stack;
  const shell = stack.table.tabs?.shell;
  // A page covers the tabs only once it is open, but makes them inert as soon as it begins to
  // open. With `/page` opening, `isCovered` is false and `isBeneath` true: the tabs are still seen
  // behind the motion, but can't be pressed. Once it is closing, both are false.
  const isCovered = layers.some(coversBelow);
  const isBeneath = layers.some((one) => isOpen(one) && !one.layer.onPressBeneath);
  return (
    <>
      {tab !== undefined && shell && (
        <div
          className={styles.layer}
          data-phone-width
          data-covered={isCovered || undefined}
          inert={isBeneath}
          aria-hidden={isBeneath || undefined}
        >
          {shell({
            selected: tab,
            select: (path) => void stack.selectTab(path),
            pages: Object.entries(tabs).map(([path, pages]) => (
              <div key={path} className={styles.tab} hidden={path !== tab}>
                <Layers
                  stack={stack}
                  layers={pages}
                  top={top}
                  inReach={inReach}
                  isHidden={path !== tab || isCovered}
                />
              </div>
            )),
          })}
        </div>
      )}
      <Layers stack={stack} layers={layers} top={top} inReach={inReach} isHidden={false} />
    </>
  );
}

/** What only a mouse needs is loaded with its first move. */
function followMouse(): () => void {
  // `stop` ends whatever stage has been reached: first the listening, then the loading, then what
  // was loaded. The cleanup looks it up when it runs, so it must stay a variable.
  let stop = () => document.removeEventListener('pointerover', load);
  const load = async ({ pointerType }: PointerEvent) => {
    if (pointerType !== 'mouse') return;
    // Taken off before the import, so that a second move doesn't load again. A touch returns
    // earlier and leaves the listener for a mouse that comes later.
    stop();
    let isOver = false;
    stop = () => {
      isOver = true;
    };
    const loaded = await import('../elements/name_icon_buttons.ts').catch(logError);
    if (loaded && !isOver) stop = loaded.nameIconButtons();
  };
  document.addEventListener('pointerover', load);
  return () => stop();
}

const isOpen = ({ phase }: ShownLayer) => phase === 'opening' || phase === 'open';
const coversBelow = ({ layer, phase }: ShownLayer) => layer.isPage && phase === 'open';

interface LayersProps {
  stack: PageStack;
  layers: readonly ShownLayer[];
  top: Layer | undefined;
  inReach: readonly Layer[];
  isHidden: boolean;
}

function Layers({ stack, layers, top, inReach, isHidden }: LayersProps) {
  // Layers below the last open page are out of sight. With two open pages and a sheet over them
  // the index is 1, so only the first page is covered. Without an open page it is -1, and none is.
  const lowestInSight = layers.findLastIndex(coversBelow);
  return layers.map(({ layer, phase }, index) => (
    <LayerView
      key={layer.id}
      stack={stack}
      layer={layer}
      phase={phase}
      isOnTop={layer === top}
      isInReach={inReach.includes(layer)}
      isCovered={isHidden || index < lowestInSight}
    />
  ));
}

interface LayerViewProps {
  stack: PageStack;
  layer: Layer;
  phase: Phase;
  isOnTop: boolean;
  isInReach: boolean;
  isCovered: boolean;
}

/**
 * A covered layer keeps its elements and their state, and the browser skips drawing it. One that was
 * covered from the start, as after a reload, isn't made before it comes into sight.
 */
function LayerView({ stack, layer, phase, isOnTop, isInReach, isCovered }: LayerViewProps) {
  const root = useRef<HTMLDivElement>(null);
  const wasInSight = useRef(false);
  // Never set back to false: the content would be unmounted when covered, and its state lost.
  if (!isCovered) wasInSight.current = true;
  const [title, setTitle] = useState(layer.title);
  // Must stay the same object for as long as the layer does. Effects that depend on it, such as
  // the one in `useMotion`, would otherwise run again with each drawing.
  const held = useMemo(
    () => ({
      layer,
      settle: () => stack.settle(layer),
      entitle: (title: string) => {
        setTitle(title);
        stack.entitle(layer, title);
      },
      readdress: (address: string) => stack.readdress(layer, address),
      keepBeginning: (beginning: Beginning | undefined) => stack.keepBeginning(layer, beginning),
      keep: (name: string, value: KeptValue) => stack.keep(layer, name, value),
      holdOpen: (end: () => void) => stack.holdOpen(layer, end),
    }),
    [layer, stack],
  );
  const place = useMemo(() => ({ phase, isOnTop }), [phase, isOnTop]);
  // The same element each time, so a change of phase draws again only what reads the phase.
  // `PageFrame` has to be a child, as it reads the contexts provided below.
  const content = useMemo(() => (layer.isPage ? <PageFrame layer={layer} /> : layer.draw()), [layer]);

  useLayoutEffect(() => {
    const element = root.current!;
    // Effects of children run first, so a field that has already taken the focus keeps it.
    // Restored layers start as open and take no focus here.
    if (!isOnTop || phase !== 'opening' || element.contains(document.activeElement)) return;
    if (isKeyboardCalled()) return;
    // On a dialog itself, so that a screen reader says its name.
    const dialog = element.querySelector<HTMLElement>('[role="dialog"]');
    (dialog ?? element).focus({ preventScroll: true });
  }, [isOnTop, phase]);

  return (
    <LayerContext value={held}>
      <LayerPlaceContext value={place}>
        <div
          ref={root}
          className={styles.layer}
          data-layer={layer.id}
          data-phone-width={!layer.isWide || undefined}
          data-phase={phase}
          data-covered={isCovered || undefined}
          data-leaves-reach={layer.onPressBeneath && true}
          inert={!isInReach}
          aria-hidden={!isInReach || undefined}
          // A page that opens has the focus, and a screen reader says its name.
          {...(title && { role: 'group', 'aria-label': title })}
          tabIndex={-1}
        >
          {wasInSight.current && content}
        </div>
      </LayerPlaceContext>
    </LayerContext>
  );
}

function PageFrame({ layer }: { layer: Layer }) {
  const frame = useRef<HTMLDivElement>(null);
  const { phase } = useContext(LayerPlaceContext);
  const content = useMemo(() => layer.draw(), [layer]);
  const keep = useContext(LayerContext)?.keepBeginning;
  useMotion(frame);
  // Depends on the layer alone, so a beginning that is kept later doesn't scroll the page again.
  // Being a layout effect, it comes before the effect below starts to follow the place.
  useLayoutEffect(() => layer.beginning && beginAt(frame.current!, layer.beginning), [layer]);
  useEffect(() => keep && followBeginning(frame.current!, keep), [keep]);
  return (
    <div ref={frame} className={styles.page} data-motion={layer.motion} data-phase={phase}>
      {content}
    </div>
  );
}

function useEscape(stack: PageStack): void {
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      // Looked up at each key press, so the listener needn't change with the stack. A top layer
      // without `onEscape` lets the key pass; the layers beneath aren't asked.
      const close = stack.top?.onEscape;
      // While a word is being composed, Escape belongs to the input method.
      if (event.key !== 'Escape' || event.defaultPrevented || belongsToWord(event) || !close) return;
      event.preventDefault();
      close();
    };
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
  }, [stack]);
}

/** When the topmost layer closes, the focus goes back to where it was before that layer opened. */
function useFocusReturn(stack: PageStack): void {
  const { path } = stack;
  const before = useRef(path);
  // Runs after each drawing and compares the path with the one before. If [a, b, c] becomes [a],
  // then b's place gets the focus, not c's. If something opened as well, the focus is left to
  // that.
  useLayoutEffect(() => {
    const closed = before.current.filter((layer) => !path.includes(layer));
    const hasOpened = path.some((layer) => !before.current.includes(layer));
    // Stored before the early return, or the same layers would count as closed again next time.
    before.current = path;
    if (closed.length === 0 || hasOpened || isKeyboardCalled()) return;
    closed[0]?.returnFocusTo?.takeFocus();
  });
}
