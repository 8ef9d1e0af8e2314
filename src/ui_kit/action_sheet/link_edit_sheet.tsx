/*
 * Lets a person change a link's words and address in two clearable fields. The sheet keeps its own
 * drafts of both, and hands them to `onEdit` together once the address passes `isLinkAddress`. The
 * button in the header and Enter in either field take the same path, while the close button shuts
 * the sheet without reporting the drafts.
 */
import { type ReactNode, useState } from 'react';
import { isLinkAddress } from '~/platform/links.ts';
import { AppBarCloseButton, FilledDoneButton } from '../app_bar/app_bar_buttons.tsx';
import { SmallIconButton } from '../elements/icon_buttons.tsx';
import { StyledText } from '../elements/styled_text.tsx';
import { StyledTextField, type StyledTextFieldProps } from '../elements/styled_text_field.tsx';
import { SvgIcon } from '../icons/svg_icon.tsx';
import { usePage } from '../stack/use_page.ts';
import { t } from '../translations/index.ts';
import css from './action_sheet.module.css';

interface LinkEditSheetProps {
  /** The words that carry the link. */
  text: string;
  /**
   * When it is empty, the address field asks for the focus as the sheet opens.
   */
  href: string;
  /** Called by "done" and by Enter, once the address is one. Whoever opened the sheet closes it. */
  onEdit: (text: string, href: string) => void;
  /** What else can be done with the link, whose address is the one that shows. */
  children?: (address: string) => ReactNode;
}

/** A sheet's content for changing a link's words and its address. */
export function LinkEditSheet({ text, href, onEdit, children }: LinkEditSheetProps) {
  // The props only supply the first drafts. New props given to a sheet that is already open do not
  // change what stands in the fields.
  const [newText, setNewText] = useState(text);
  const [newHref, setNewHref] = useState(href);
  const [isWrong, setWrong] = useState(false);
  const sheet = usePage();
  // A refused address keeps the sheet and both drafts as they are and only sets `isWrong`;
  // `onEdit` is not called.
  const edit = () => (isLinkAddress(newHref) ? onEdit(newText, newHref) : setWrong(true));
  return (
    <div className={css.link}>
      <EditSheetHeader title={t('editor.editLink')} onClose={() => sheet.close()} onDone={edit} />
      <ClearableField
        hint={t('document.inlineLink.title.placeholder')}
        text={newText}
        onChanged={setNewText}
        onSubmitted={edit}
      />
      <div>
        <ClearableField
          hint={t('document.inlineLink.url.placeholder')}
          text={newHref}
          inputMode="url"
          autoFocus={!href}
          errorText={isWrong ? t('editor.incorrectLink') : undefined}
          onChanged={(address) => {
            setNewHref(address);
            // The complaint goes with the first change and is not raised again while typing, since
            // the address is checked only in `edit`.
            setWrong(false);
          }}
          onSubmitted={edit}
        />
        {isWrong && (
          <p role="alert" className={css.problem}>
            {t('editor.incorrectLink')}
          </p>
        )}
      </div>
      {children && <div className={css.linkActions}>{children(newHref)}</div>}
    </div>
  );
}

interface EditSheetHeaderProps {
  title: string;
  onClose: () => void;
  onDone: () => void;
}

function EditSheetHeader({ title, onClose, onDone }: EditSheetHeaderProps) {
  return (
    <header className={css.header} data-sheet-grip>
      <AppBarCloseButton onTap={onClose} />
      <StyledText as="h2" fontSize={16} fontWeight={500} overflow="ellipsis">
        {title}
      </StyledText>
      <div className={css.end}>
        <FilledDoneButton onTap={onDone} />
      </div>
    </header>
  );
}

/**
 * The field holds no text of its own: the parent passes `text` and has to store what `onChanged`
 * reports.
 */
interface ClearableFieldProps
  extends Pick<StyledTextFieldProps, 'autoFocus' | 'errorText' | 'inputMode' | 'onSubmitted'> {
  hint: string;
  text: string;
  onChanged: (text: string) => void;
}

/**
 * `hint` is taken out because the text field calls it `hintText`; everything else is passed on
 * under its own name.
 */
function ClearableField({ hint, ...field }: ClearableFieldProps) {
  // The clear button exists only while there is text. It goes through `onChanged` like typing, so
  // clearing a refused address also removes the complaint, and the other field is left alone.
  return (
    <StyledTextField
      {...field}
      hintText={hint}
      height={48}
      textInputAction="done"
      suffixIcon={
        field.text && (
          <SmallIconButton
            label={t('button.clear')}
            icon={<SvgIcon icon="16x/close" size={16} />}
            onPressed={() => field.onChanged('')}
          />
        )
      }
    />
  );
}
