import { useRef } from 'react';
import { shorten } from '~/base/short_text.ts';
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import type { SaveDraft } from '~/ui_kit/draft_text_field/draft.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';

interface OptionOwner {
  /** Gets the whole option. */
  readonly onUpdated: (option: SelectOptionPB) => ReturnType<SaveDraft>;
  readonly onDeleted: () => void;
  /** Rows may have it, and would lose it. */
  readonly isStored: boolean;
}

/** What people change in an option. Each change goes with those before it, which may not have been reported yet. */
export function useOptionEdits(option: SelectOptionPB, { onUpdated, onDeleted, isStored }: OptionOwner) {
  const changes = useRef<Partial<SelectOptionPB>>({});
  const isDeleted = useRef(false);
  const change = (next: Partial<SelectOptionPB>) => {
    // A late name would bring it back.
    if (isDeleted.current) return undefined;
    const former = changes.current;
    changes.current = { ...former, ...next };
    const saved = onUpdated({ ...option, ...changes.current });
    // A name that was refused would have the next colour refused, too.
    void Promise.resolve(saved).then((result) => {
      if (result?.kind === 'failure' && next.name !== undefined && changes.current.name === next.name) {
        const { name: _, ...others } = changes.current;
        changes.current = former.name === undefined ? others : { ...others, name: former.name };
      }
    });
    return saved;
  };
  return {
    /** An option keeps its name until it gets another. */
    rename: (text: string) => (text.trim() ? change({ name: text.trim() }) : undefined),
    recolor: (color: SelectOptionPB['color']) => void change({ color }),
    remove: async () => {
      if (isStored && !(await mayDelete(option))) return;
      isDeleted.current = true;
      onDeleted();
    },
  };
}

const mayDelete = ({ name }: SelectOptionPB) =>
  showMobileConfirmDialog({
    title: t('grid.row.confirmDelete.title', { name: shorten(name) }),
    caption: t('grid.selectOption.deleteCaption'),
    confirmLabel: t('grid.selectOption.deleteTag'),
    confirmColor: 'var(--danger)',
  });
