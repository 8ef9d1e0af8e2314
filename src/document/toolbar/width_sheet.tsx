import { useState } from 'react';
import { ActionList, BottomSheetActionButton } from '~/ui_kit/action_sheet/action_list.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { AboveTheText } from './open_text_sheet.tsx';
import css from './width_sheet.module.css';

interface Widened {
  /** Says whose width it is. */
  readonly name: string;
  readonly width: number;
  /** Makes it wider by so many pixels, or narrower, and answers how wide it then is. */
  readonly widen: (by: number) => number;
}

/** With a tap. */
const step = 20;

/** Changes a width by taps alone, for whoever can't hold and drag. The sheet stays open, and what changes in sight. */
export const openWidthSheet = (widened: Widened): Promise<void> =>
  openSheet(
    () => (
      <AboveTheText>
        <WidthSteps {...widened} />
      </AboveTheText>
    ),
    {
      title: widened.name,
      withHeader: true,
      withDragHandle: true,
      withCloseButton: true,
      withDivider: false,
      backgroundColor: 'var(--raised)',
      backdropColor: 'transparent',
    },
  );

function WidthSteps({ width: before, widen }: Widened) {
  const [width, setWidth] = useState(before);
  const change = (by: number) => () => setWidth(widen(by));
  return (
    <>
      <div role="status" className={css.width}>
        <StyledText color="var(--text-2)">{width}</StyledText>
      </div>
      <ActionList>
        <BottomSheetActionButton icon="16x/arrow_left" label={t('editor.narrower')} onTap={change(-step)} />
        <BottomSheetActionButton icon="16x/arrow_right" label={t('editor.wider')} onTap={change(step)} />
      </ActionList>
    </>
  );
}
