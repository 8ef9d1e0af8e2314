/*
 * Renders the hidden textarea and binds it to the editor through four layout effects that share
 * one field ref. Keys and typed text go from the field through the service into the document,
 * while caret, selection and transaction changes come back as the field's position and label.
 * React runs the effects in the order written, so the dispatcher has its shortcuts before the
 * service starts to listen.
 */
import { useId, useLayoutEffect, useMemo, useRef } from 'react';
import type { Node } from '~/editor/core/node.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { isMultiline } from '../blocks/block_rules.ts';
import { useEditorView } from '../editor_context.ts';
import { EditorServiceKeys } from '../editor_service_keys.ts';
import type { CharacterShortcutEvent } from '../keyboard/character_shortcut_event.ts';
import { CommandDispatcher } from '../keyboard/command_dispatcher.ts';
import type { CommandShortcutEvent } from '../keyboard/command_shortcut_event.ts';
import { isLifted, placeField } from './field_place.ts';
import { isHeldWhole } from './field_text.ts';
import { ObjectsReadOut } from './objects_read_out.tsx';
import { listenToSecondButton } from './second_button.ts';
import css from './text_input.module.css';
import { TextInputService } from './text_input_service.ts';

export interface TextInputProps {
  readonly commandShortcuts: readonly CommandShortcutEvent[];
  readonly characterShortcuts: readonly CharacterShortcutEvent[];
  /** What a screen reader says of the block in which one writes. */
  readonly nameOfBlock?: ((node: Node) => string) | undefined;
}

/**
 * The hidden text field that stands for the phone's input method. It is drawn once in each editor that can
 * be written in, from the document's top left (`position: relative`) and before the text, which covers it. It
 * follows the caret, so that suggestions, dictation and menus come up beside it.
 */
export function TextInput({
  commandShortcuts: commands,
  characterShortcuts: characters,
  nameOfBlock,
}: TextInputProps) {
  const view = useEditorView();
  const { state, selection, drawnBlocks } = view;
  // React fills this before layout effects run, which is why they may use `field.current!`.
  const field = useRef<HTMLTextAreaElement>(null);
  const keys = useId();
  // Depends on the state alone: new shortcut arrays must not replace the dispatcher, or the
  // service below would be rebuilt and forget a word that is being composed.
  const dispatcher = useMemo(() => new CommandDispatcher(state), [state]);

  useLayoutEffect(() => {
    dispatcher.shortcuts = { commands, characters };
  }, [dispatcher, commands, characters]);

  useLayoutEffect(() => {
    const service = new TextInputService(state, field.current!, dispatcher, selection.composedWord);
    const stops = [service.listen(), state.services.put(EditorServiceKeys.keyboardService, service.focus)];
    return () => {
      for (const stop of stops) stop();
    };
  }, [state, dispatcher, selection]);

  useLayoutEffect(() => {
    // Without an argument it takes the present caret. The text's element is passed along only when
    // the field holds the whole text: in a multiline block, or when `isHeldWhole` accepts the
    // delta. With no selection or no delta it is null.
    const place = (caret: DOMRectReadOnly | null = selection.caret.state) => {
      const node = state.selection && state.getNodeAtPath(state.selection.end.path);
      const content = node && drawnBlocks.contentOf(node);
      const isWhole = node?.delta && (isMultiline(state, node) || isHeldWhole(node.delta));
      const text = content?.isText && isWhole ? content.element : null;
      placeField(field.current!, caret, text, text !== null && isMultiline(state, node!));
    };
    // While the field is lifted, caret changes leave it where it is.
    const stops = [
      selection.caret.subscribe(() => isLifted(field.current!) || place()),
      listenToSecondButton(field.current!, view, place),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }, [view, selection, state, drawnBlocks]);

  useLayoutEffect(() => {
    // Joins the general name and the block's: "Text" and "Heading" give "Text, Heading", and an
    // empty or absent block name leaves "Text". The attribute is written only when it differs,
    // since this runs on every transaction.
    const follow = () => {
      const node = state.selection && state.getNodeAtPath(state.selection.end.path);
      const name = [t('editor.text'), node && nameOfBlock?.(node)].filter(Boolean).join(', ');
      if (field.current!.getAttribute('aria-label') !== name) field.current!.setAttribute('aria-label', name);
    };
    // The selection alone isn't enough: a transaction can change the block while the caret stays
    // in it.
    const stops = [state.selectionNotifier.subscribe(follow), state.transactionStream.subscribe(follow)];
    return () => {
      for (const stop of stops) stop();
    };
  }, [state, nameOfBlock]);

  // The attributes here stay constant, so a new render doesn't undo what the effects and the
  // service set on the element itself, such as `aria-label` or `spellcheck`.
  return (
    <>
      <textarea
        ref={field}
        className={css.field}
        aria-label={t('editor.text')}
        aria-describedby={keys}
        autoCapitalize="sentences"
        autoComplete="off"
        autoCorrect="on"
        enterKeyHint="enter"
        spellCheck
        data-own-undo
      />
      <span id={keys} hidden>
        {t('editor.textKeys')}
      </span>
      <ObjectsReadOut state={state} />
    </>
  );
}
