import { useRef } from 'react';
import type { SaveDraft } from '~/ui_kit/draft_text_field/draft.ts';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';

interface OptionOwner {
  /** Gets the whole option. */
  readonly onUpdated: (option: SelectOptionPB) => ReturnType<SaveDraft>;
  readonly onDeleted: () => void;
}

/** What people change in an option. Each change goes with those before it, which may not have been reported yet. */
export function useOptionEdits(option: SelectOptionPB, { onUpdated, onDeleted }: OptionOwner) {
  const changes = useRef<Partial<SelectOptionPB>>({});
  const isDeleted = useRef(false);
  const change = (next: Partial<SelectOptionPB>) => {
    // A late name would bring it back.
    if (isDeleted.current) return undefined;
    changes.current = { ...changes.current, ...next };
    return onUpdated({ ...option, ...changes.current });
  };
  return {
    /** An option keeps its name until it gets another. */
    rename: (text: string) => (text.trim() ? change({ name: text.trim() }) : undefined),
    recolor: (color: SelectOptionPB['color']) => void change({ color }),
    remove: () => {
      isDeleted.current = true;
      onDeleted();
    },
  };
}
