/*
 * Lists the pages of the trash as rows with an icon, a name cut by an ellipsis and two buttons. A
 * tap on the first button restores at once, while the second goes through a question, because
 * deleting can't be undone from here. The rows keep no state of their own: one disappears when
 * `objects` comes without it.
 */
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { useRowTaps } from '~/ui_kit/elements/use_row_taps.ts';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { NameInLine } from '~/workspace/views/name_in_line.tsx';
import { nameColor, viewName } from '~/workspace/views/view_icon.tsx';
import type { TrashPB } from '~proto/folder_pb.ts';
import css from './trash.module.css';
import { askAndDelete, restore } from './trash_actions.ts';
import { TrashedPageIcon } from './trashed_page_icon.tsx';

/**
 * `useRowTaps` is a hook, so its call has to stay unconditional even though it sits among the
 * attributes. Its handler listens in the capture phase and meets a click before the buttons inside
 * the row do.
 */
export const MobileTrashList = ({ objects }: { objects: readonly TrashPB[] }) => (
  <ul className={css.list} onClickCapture={useRowTaps()}>
    {objects.map((item) => (
      <li key={item.id} className={css.item} aria-label={viewName(item)}>
        <TrashedPageIcon viewId={item.id} />
        <StyledText
          className={css.name}
          fontSize={16}
          lineHeight={24}
          overflow="ellipsis"
          color={nameColor(item)}
        >
          <NameInLine view={item} />
        </StyledText>
        <TapArea className={css.button} label={t('trash.restore')} onTap={() => restore(item)}>
          <SvgIcon icon="24x/m_restore" size={22} />
        </TapArea>
        <TapArea className={css.button} label={t('trash.delete')} onTap={() => askAndDelete(item)}>
          <SvgIcon icon="24x/m_delete" size={22} />
        </TapArea>
      </li>
    ))}
  </ul>
);
