import { useLayoutEffect, useMemo, useRef } from 'react';
import { useEditorView } from '../editor_context.ts';
import { EditorServiceKeys } from '../editor_service_keys.ts';
import type { CharacterShortcutEvent } from '../keyboard/character_shortcut_event.ts';
import { CommandDispatcher } from '../keyboard/command_dispatcher.ts';
import type { CommandShortcutEvent } from '../keyboard/command_shortcut_event.ts';
import css from './text_input.module.css';
import { TextInputService } from './text_input_service.ts';

export interface TextInputProps {
  readonly commandShortcuts: readonly CommandShortcutEvent[];
  readonly characterShortcuts: readonly CharacterShortcutEvent[];
}

/**
 * The hidden text field that stands for the phone's input method. It is drawn once in each editor that can
 * be written in, from the document's top left (`position: relative`), and follows the caret, so that
 * suggestions, dictation and menus come up beside it.
 */
export function TextInput({ commandShortcuts: commands, characterShortcuts: characters }: TextInputProps) {
  const { state, selection } = useEditorView();
  const field = useRef<HTMLTextAreaElement>(null);
  const dispatcher = useMemo(() => new CommandDispatcher(state), [state]);

  useLayoutEffect(() => {
    dispatcher.shortcuts = { commands, characters };
  }, [dispatcher, commands, characters]);

  useLayoutEffect(() => {
    const service = new TextInputService(state, field.current!, dispatcher);
    const stops = [service.listen(), state.services.put(EditorServiceKeys.keyboardService, service.focus)];
    return () => {
      for (const stop of stops) stop();
    };
  }, [state, dispatcher]);

  useLayoutEffect(
    () =>
      selection.caret.subscribe((caret) => {
        if (!caret) return;
        const { style } = field.current!;
        style.translate = `${caret.left}px ${caret.top}px`;
        style.blockSize = `${caret.height}px`;
      }),
    [selection],
  );

  return (
    <textarea
      ref={field}
      className={css.field}
      aria-label="Text"
      autoCapitalize="sentences"
      autoComplete="off"
      autoCorrect="on"
      enterKeyHint="enter"
      spellCheck
    />
  );
}
