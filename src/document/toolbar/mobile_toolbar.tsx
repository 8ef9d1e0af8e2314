/*
 * Draws the toolbar while the state has a selection that doesn't forbid it, and otherwise the room
 * that a sheet needs. The panel owns a `MobileToolbarService` and draws from its `place`: which
 * item's menu is open, and how high the area below the buttons is. Taps go to the service, which
 * changes `place` or the selection, and the panel follows. When the selection becomes null the
 * panel unmounts, and its effects detach the service and take back the listener and the entrance
 * for keys.
 */
import { useEffect, useRef, useState } from 'react';
import { useStore } from '~/base/react.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import { selectionExtraInfo } from '~/editor/services/selection/selection_extra_info.ts';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { useBackEnds } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { isWide } from '~/ui_kit/wide/is_wide.ts';
import css from './mobile_toolbar.module.css';
import { MobileToolbarService } from './mobile_toolbar_service.ts';
import { RoomForSheet } from './open_text_sheet.tsx';
import { ToolbarItemList } from './toolbar_item_list.tsx';
import { toolbarEntranceKey, walkToolbar } from './walk_toolbar.ts';

/** As high as its buttons, in pixels. */
export const toolbarHeight = 46;

/** It shows while something is selected. A selection with `disableMobileToolbar` hides it. */
export const useIsToolbarShown = (state: EditorState): boolean =>
  useStore(
    state.selectionNotifier,
    (selection) =>
      !!selection && state.selectionExtraInfo?.[selectionExtraInfo.disableMobileToolbar] !== true,
  );

/** The phone's toolbar. It stands on the keyboard, or at the lower edge of the page. */
export function MobileToolbar({ editorState: state }: { editorState: EditorState }) {
  return useIsToolbarShown(state) ? <MobileToolbarPanel state={state} /> : <RoomForSheet />;
}

function MobileToolbarPanel({ state }: { state: EditorState }) {
  // Made once for each time the panel mounts, so a toolbar that comes back after the writing has
  // ended starts without an open menu.
  const [service] = useState(() => new MobileToolbarService(state));
  // `attach` returns the function that stops it, which React runs as the effect's cleanup.
  useEffect(() => service.attach(), [service]);
  // A `height` of null leaves the style out, and the menu decides how high it is. A 0 is kept as
  // it is, since `??` replaces only null and undefined.
  const { openItem, height } = useStore(service.place);
  // The capital letter matters: JSX takes a lower-case name for an HTML element.
  const Menu = openItem?.menu;
  useBackEnds(openItem !== null, () => service.closeItemMenu());
  // Escape closes the menu before the text has the key: there it ends the writing.
  useEffect(() => {
    if (!openItem) return;
    const pressed = (event: KeyboardEvent) => {
      // A dialog that is open over the page gets its own Escape, and the menu stays.
      const isElsewhere = event.target instanceof Element && event.target.closest('[role="dialog"]');
      if (event.key !== 'Escape' || belongsToWord(event) || isElsewhere) return;
      event.preventDefault();
      event.stopPropagation();
      service.closeItemMenu();
    };
    // Capturing on the window comes before the handlers of the elements inside it, so stopping the
    // event here keeps it from the text.
    window.addEventListener('keydown', pressed, { capture: true });
    // Must name `capture` as well, or the browser doesn't find the listener that was added.
    return () => window.removeEventListener('keydown', pressed, { capture: true });
  }, [openItem, service]);
  const toolbar = useRef<HTMLDivElement>(null);
  useEffect(
    () =>
      state.services.put(toolbarEntranceKey, () => {
        // Looked up at the moment of the call, so it doesn't matter whether the text has put its
        // service there before or after this effect ran.
        const keyboard = state.services.get(EditorServiceKeys.keyboardService);
        if (keyboard) walkToolbar(toolbar.current!, keyboard);
      }),
    [state],
  );
  return (
    <div ref={toolbar} className={css.toolbar} data-text-tools>
      <div
        className={css.row}
        style={{ blockSize: toolbarHeight }}
        role="toolbar"
        aria-label={t('editor.toolbar')}
      >
        <ToolbarItemList state={state} service={service} openItem={openItem} />
        <TapArea
          className={css.keyboard}
          data-goes-when-tapped
          label={t(
            // With real keys the writing ends, and no keyboard goes.
            isWide() ? 'button.done' : openItem ? 'editor.showKeyboard' : 'editor.hideKeyboard',
          )}
          onTap={() => (openItem ? service.closeItemMenu() : service.leave())}
        >
          <SvgIcon
            icon={openItem ? '16x/m_toolbar_show_keyboard' : '16x/m_toolbar_hide_keyboard'}
            size={20}
          />
        </TapArea>
      </div>
      <div
        className={css.below}
        style={{ blockSize: height ?? undefined }}
        data-in-keyboards-place={Menu && true}
      >
        {Menu && <Menu editorState={state} service={service} />}
      </div>
    </div>
  );
}
