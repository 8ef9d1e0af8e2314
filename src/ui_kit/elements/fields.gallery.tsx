/*
 * Shows the three text fields of the kit side by side in the states that look different: with an
 * icon, a counter, an error, several lines or a hidden text. Nothing typed here is kept outside
 * the fields themselves.
 */
import { Sample } from '../gallery/sample.tsx';
import { SvgIcon } from '../icons/svg_icon.tsx';
import { ObscurableTextField } from './obscurable_text_field.tsx';
import { PlainTextField } from './plain_text_field.tsx';
import { StyledTextField } from './styled_text_field.tsx';

/**
 * A logical size, shared by the samples that should fill their frame.
 */
const wide = { inlineSize: '100%' };

/**
 * `PlainTextField` keeps no text of its own: with a fixed `text` and an `onChanged` that does
 * nothing, it stays at 'Green glaze' whatever is typed.
 */
export default function Fields() {
  return (
    <>
      <Sample name="StyledTextField: search, with a counter, wrong, of several lines">
        <StyledTextField
          hintText="Search"
          prefixIcon={<SvgIcon icon="16x/search" style={{ marginInlineEnd: 6 }} />}
          style={wide}
        />
        <StyledTextField label="Name" initialText="Moving day" maxLength={50} height={44} style={wide} />
        <StyledTextField label="Address" initialText="northroom" errorText="x" height={44} style={wide} />
        <StyledTextField label="Notes" hintText="Anything else?" maxLines={3} style={wide} />
      </Sample>
      <Sample name="ObscurableTextField">
        <div style={wide}>
          <ObscurableTextField hintText="Password" obscureToggle />
        </div>
        <div style={wide}>
          <ObscurableTextField hintText="Email" errorText="This isn't an email address" />
        </div>
      </Sample>
      <Sample name="PlainTextField">
        <PlainTextField text="Green glaze" onChanged={() => {}} maxLength={30} showCounter />
      </Sample>
    </>
  );
}
