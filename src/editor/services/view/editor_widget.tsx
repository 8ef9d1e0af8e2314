/*
 * Shows an editor state as a page of blocks and connects it with touch, mouse, keyboard and
 * scrolling. `EditorWidget` gives each state a key of its own, so `OpenEditor` and the geometry,
 * selection and scroll objects it makes belong to one document. The components inside reach these
 * through the context, other code through the services of the state. Those services are put in a
 * layout effect, before the effects here for scrolling, gestures and the first selection run.
 */
import { type ReactNode, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { caretAt, type Selection } from '~/editor/core/selection.ts';
import { giveHaptic } from '~/platform/haptics.ts';
import { classes } from '~/ui_kit/elements/classes.ts';
import type { BlockComponentBuilders } from '../blocks/block_component_builder.ts';
import { BlockComponentRenderer } from '../blocks/block_component_renderer.tsx';
import { DrawnBlocks } from '../blocks/drawn_blocks.ts';
import { type EditorStyle, standardEditorStyle } from '../blocks/editor_style.ts';
import { pageBlockComponentBuilder } from '../blocks/page_block.tsx';
import type { TextDirection } from '../blocks/text_direction.ts';
import { EditorContext } from '../editor_context.ts';
import { EditorServiceKeys } from '../editor_service_keys.ts';
import type { Point } from '../geometry/editor_geometry.ts';
import { ScreenGeometry } from '../geometry/screen_geometry.ts';
import { TextInput, type TextInputProps } from '../input/text_input.tsx';
import { ScrollService } from '../scroll/scroll_service.ts';
import { listenToFingers } from '../selection/finger_gestures.ts';
import { listenToMouse } from '../selection/mouse_gestures.ts';
import { listenToReaders } from '../selection/reader_taps.ts';
import { SelectionLayer } from '../selection/selection_layer.tsx';
import { SelectionService } from '../selection/selection_service.ts';
import { BesideTheText } from './beside_the_text.tsx';
import css from './editor_widget.module.css';
import { FloatingToolbar, type FloatingToolbarBuilder } from './floating_toolbar.tsx';

interface EditorWidgetProps extends Partial<TextInputProps> {
  editorState: EditorState;
  /** What a screen reader calls the text. */
  name: string;
  /** Read once for each editor state. */
  blockComponentBuilders: BlockComponentBuilders;
  /**
   * May change while the editor is open: the context, the registered service and the gestures then
   * take up the new one.
   */
  editorStyle?: EditorStyle;
  /** Off, the text is only read. */
  editable?: boolean;
  /** Stands as one piece in a page that scrolls by itself. */
  shrinkWrap?: boolean;
  /** Begins with the selection that is given, or with the caret before the first letter. */
  autoFocus?: boolean;
  /**
   * Counts only together with `autoFocus`, and only as it was at the first render.
   */
  focusedSelection?: Selection | null;
  header?: ReactNode;
  footer?: ReactNode;
  /** Lies over the text and scrolls along, placed from the top left of what scrolls. */
  overlay?: ReactNode;
  /** Appears beside what the user has selected. */
  floatingToolbar?: FloatingToolbarBuilder;
  /** The direction of the app around the text. */
  layoutDirection?: TextDirection;
}

/** What an editor consists of besides its elements. */
function openEditor(state: EditorState, builders: BlockComponentBuilders) {
  // The geometry and the context have to share this one object: what is entered through the one is
  // looked up through the other.
  const drawnBlocks = new DrawnBlocks();
  const geometry = new ScreenGeometry(state, drawnBlocks);
  // The given builders are spread last, so one for `page` takes the place of the standard page.
  return {
    state,
    drawnBlocks,
    geometry,
    renderer: new BlockComponentRenderer(state.blockTypes, {
      page: pageBlockComponentBuilder,
      ...builders,
    }),
    selection: new SelectionService(state, geometry),
    scroll: new ScrollService(state, geometry),
  };
}

/**
 * A React key can't be an object, so each state is given a number. The map is weak and doesn't
 * keep a closed document in memory.
 */
const numbers = new WeakMap<EditorState, number>();
let lastNumber = 0;

/** Shows a document, and lets people write in it. Another document gets an editor of its own. */
export function EditorWidget(props: EditorWidgetProps) {
  const { editorState } = props;
  // The first state gets 1, the next 2, and a state that comes back has its old number again.
  // Rendering twice changes nothing, because the number is only given when there is none.
  if (!numbers.has(editorState)) numbers.set(editorState, ++lastNumber);
  return <OpenEditor key={numbers.get(editorState)} {...props} />;
}

function OpenEditor({
  editorState,
  name,
  blockComponentBuilders,
  editorStyle = standardEditorStyle,
  editable = true,
  shrinkWrap = false,
  autoFocus = false,
  focusedSelection = null,
  header,
  footer,
  overlay,
  floatingToolbar,
  layoutDirection = 'ltr',
  commandShortcuts = [],
  characterShortcuts = [],
  nameOfBlock,
}: EditorWidgetProps) {
  // Made once for each mounting. Without the key in `EditorWidget`, a changed `editorState` would
  // still be drawn with the objects of the one before.
  const [opened] = useState(() => openEditor(editorState, blockComponentBuilders));
  const { renderer, drawnBlocks, geometry, selection, scroll } = opened;
  const content = useRef<HTMLDivElement>(null);

  // Keeps the context value the same object from render to render, so that what reads it is drawn
  // again only when one of these four changes.
  const view = useMemo(
    () => ({ ...opened, style: editorStyle, editable, layoutDirection }),
    [opened, editorStyle, editable, layoutDirection],
  );

  useLayoutEffect(() => {
    const { services } = editorState;
    editorState.editable = editable;
    const stops = [
      services.put(EditorServiceKeys.style, editorStyle),
      services.put(EditorServiceKeys.geometry, geometry),
      services.put(EditorServiceKeys.selectionService, selection),
      services.put(EditorServiceKeys.scrollService, scroll),
    ];
    // Each `put` returns the function that takes its service away. They run when the editor goes
    // and also before the effect runs anew, for example when `editable` changes, so the old
    // entries are gone before the new ones are put.
    return () => {
      for (const stop of stops) stop();
    };
  }, [editorState, editable, editorStyle, geometry, selection, scroll]);

  // What `attach` returns becomes the cleanup of the effect. The element is there by now, since
  // effects run after React has placed it.
  useEffect(() => scroll.attach(content.current!), [scroll]);

  useEffect(() => {
    // A text that is only read gets none of these listeners, so touch and mouse keep what the
    // browser does with them. Switching `editable` runs the effect again and adds or removes them.
    if (!editable) return;
    const gestures = {
      selection,
      scrollAtEdge: (point: Point) => scroll.scrollAtEdge(point),
      // Looked up at each call and not once for the effect, so the focus goes to the keyboard
      // service that is registered at that moment, and nothing happens while there is none.
      focus: () => editorState.services.get(EditorServiceKeys.keyboardService)?.focus(),
      giveHaptic: () => editorStyle.hapticFeedback && giveHaptic('impact'),
    };
    const element = content.current!;
    const stops = [
      listenToFingers(element, gestures),
      // Beside the text a click means the nearest place in its line.
      listenToMouse(element.parentElement!, gestures),
      listenToReaders(element, drawnBlocks, gestures),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }, [editorState, editable, editorStyle, drawnBlocks, selection, scroll]);

  // Holds the values of the first render. A later change of these props doesn't move the caret of
  // somebody who is already writing.
  const first = useRef({ autoFocus: autoFocus && editable, focusedSelection });
  useEffect(() => {
    if (!first.current.autoFocus) return;
    // Waits for the next frame before it selects. If the editor goes before then, the cleanup
    // cancels the frame; in strict mode, which runs effects twice during development, this leaves
    // one selection and not two.
    const frame = requestAnimationFrame(() => {
      void editorState.updateSelectionWithReason(first.current.focusedSelection ?? caretAt([0]), {
        reason: 'uiEvent',
      });
    });
    return () => cancelAnimationFrame(frame);
  }, [editorState]);

  // The text field, the selection layer, the overlay and the toolbar exist only in an editable
  // text. The toolbar attaches itself to its parent element, so it has to stand directly in the
  // outer `div` and not inside `content`.
  return (
    <EditorContext value={view}>
      <div className={classes(!shrinkWrap && css.scroller, editable && css.beside)}>
        <div
          ref={content}
          className={editable ? `${css.content} ${css.editable}` : css.content}
          dir={layoutDirection}
        >
          {editable && (
            <TextInput
              commandShortcuts={commandShortcuts}
              characterShortcuts={characterShortcuts}
              nameOfBlock={nameOfBlock}
            />
          )}
          {header && <BesideTheText>{header}</BesideTheText>}
          <article aria-label={name} style={editorStyle.text} data-paper>
            {renderer.build(editorState.document.root)}
          </article>
          {footer && <BesideTheText>{footer}</BesideTheText>}
          {editable && <SelectionLayer />}
          {editable && overlay}
        </div>
        {editable && floatingToolbar && <FloatingToolbar build={floatingToolbar} />}
      </div>
    </EditorContext>
  );
}
