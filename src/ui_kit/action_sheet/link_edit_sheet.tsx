import { useState } from 'react';
import { AppBarCloseButton, FilledDoneButton } from '../app_bar/app_bar_buttons.tsx';
import { SmallIconButton } from '../elements/icon_buttons.tsx';
import { StyledText } from '../elements/styled_text.tsx';
import { StyledTextField } from '../elements/styled_text_field.tsx';
import { SvgIcon } from '../icons/svg_icon.tsx';
import { usePage } from '../stack/use_page.ts';
import { t } from '../translations/index.ts';
import css from './action_sheet.module.css';

interface LinkEditSheetProps {
  /** The words that carry the link. */
  text: string;
  href: string;
  /** Called by "done". Whoever opened the sheet closes it. */
  onEdit: (text: string, href: string) => void;
}

/** A sheet's content for changing a link's words and its address. */
export function LinkEditSheet({ text, href, onEdit }: LinkEditSheetProps) {
  const [newText, setNewText] = useState(text);
  const [newHref, setNewHref] = useState(href);
  const sheet = usePage();
  return (
    <div className={css.link}>
      <EditSheetHeader
        title={t('editor.editLink')}
        onClose={() => sheet.close()}
        onDone={() => onEdit(newText, newHref)}
      />
      <ClearableField
        hint={t('document.inlineLink.title.placeholder')}
        text={newText}
        onChanged={setNewText}
      />
      <ClearableField hint={t('document.inlineLink.url.placeholder')} text={newHref} onChanged={setNewHref} />
    </div>
  );
}

interface EditSheetHeaderProps {
  title: string;
  onClose: () => void;
  onDone: () => void;
}

export function EditSheetHeader({ title, onClose, onDone }: EditSheetHeaderProps) {
  return (
    <header className={css.header} data-sheet-grip>
      <AppBarCloseButton onTap={onClose} />
      <StyledText as="h2" fontSize={16} fontWeight={500}>
        {title}
      </StyledText>
      <div className={css.end}>
        <FilledDoneButton onTap={onDone} />
      </div>
    </header>
  );
}

function ClearableField(field: { hint: string; text: string; onChanged: (text: string) => void }) {
  return (
    <StyledTextField
      hintText={field.hint}
      text={field.text}
      height={48}
      onChanged={field.onChanged}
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
