/*
 * Asks in a sheet for the name and the layout of a further view and answers with both. Name and
 * layout are kept in the screen until the done button or the keyboard submits them through
 * `close`, which settles the promise of `askForNewView`. Nothing is created here; that is left to
 * the caller, who gets undefined when there is no answer.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { longestShortText } from '~/base/short_text.ts';
import { FilledDoneButton } from '~/ui_kit/app_bar/app_bar_buttons.tsx';
import { VerticalSpace } from '~/ui_kit/elements/spaces.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { BottomSheetHeader } from '~/ui_kit/sheet/bottom_sheet.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { pageKindOf } from '~/workspace/pages/page_kinds.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { DatabaseLayoutPicker } from './database_layout_picker.tsx';

interface NewDatabaseView {
  /** That of its layout, when nobody has named it. */
  readonly name: string;
  readonly layout: ViewLayoutPB;
}

function CreateDatabaseViewScreen({ close }: { close: (view: NewDatabaseView) => void }) {
  const [name, setName] = useState('');
  const [layout, setLayout] = useState(ViewLayoutPB.Grid);
  const field = useRef<HTMLInputElement>(null);
  // The field is focused before the first paint, and without the scrolling that focus would
  // otherwise cause.
  useLayoutEffect(() => field.current!.focus({ preventScroll: true }), []);
  // A name of spaces alone counts as none. The layout's name then takes its place, the same one
  // the field shows as its hint, so changing the layout changes both.
  const done = () => close({ name: name.trim() || t(pageKindOf({ layout }).name), layout });
  return (
    <>
      <BottomSheetHeader title={t('grid.settings.createView')} withBackButton>
        <FilledDoneButton onTap={done} />
      </BottomSheetHeader>
      <NuvexOptionTile.TextField
        ref={field}
        label={t('grid.settings.viewName')}
        text={name}
        hint={t(pageKindOf({ layout }).name)}
        maxLength={longestShortText}
        onTextChanged={setName}
        onSubmitted={done}
      />
      <VerticalSpace height={20} />
      <DatabaseLayoutPicker selected={layout} onChanged={setLayout} />
    </>
  );
}

/** Asks what to call a further view of a table, and how it shows the table. */
export const askForNewView = (): Promise<NewDatabaseView | undefined> =>
  openSheet<NewDatabaseView>((close) => <CreateDatabaseViewScreen close={close} />, {
    title: t('grid.settings.createView'),
    withDragHandle: true,
  });
