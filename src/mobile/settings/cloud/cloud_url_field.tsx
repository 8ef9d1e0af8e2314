import { ObscurableTextField } from '~/ui_kit/elements/obscurable_text_field.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './cloud_sections.module.css';

interface CloudURLFieldProps {
  title: string;
  initialText: string;
  hintText?: string;
  /** What is wrong with the text, in a sentence. */
  errorText: string;
  onChanged: (text: string) => void;
  onSubmitted?: () => void;
}

/** A field for what leads to a server, with its name above it. */
export const CloudURLField = ({
  title,
  hintText = t('settings.menu.cloudURLHint'),
  ...field
}: CloudURLFieldProps) => (
  <div className={css.field}>
    <StyledText fontSize={12} lineHeight={16} color="var(--text-2)">
      {title}
    </StyledText>
    <ObscurableTextField label={title} hintText={hintText} keyboardType="url" autoComplete="off" {...field} />
  </div>
);
