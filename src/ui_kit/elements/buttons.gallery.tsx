/*
 * Draws a gallery page of the buttons, with samples grouped under the names of the components they
 * show. The samples are fixed markup with handlers that do nothing, so a tap on them shows how
 * they respond but changes nothing on the page. The list of colours is the exception: it keeps no
 * choice of its own, so the page holds the chosen colour, hands it down through `isSelected` and
 * takes the new one back through `onTap`.
 */
import { useState } from 'react';
import { Sample } from '../gallery/sample.tsx';
import { SvgIcon } from '../icons/svg_icon.tsx';
import { ColorOptionList } from './color_option_list.tsx';
import { OkCancelButtonRow, PrimaryTextButton, SecondaryTextButton } from './dialog_buttons.tsx';
import { HoverIconButton } from './icon_buttons.tsx';
import { RowButton } from './row_button.tsx';
import { CompactTextButton, PlainTextButton, RoundedTextButton } from './text_buttons.tsx';
import { MobileToolbarMenuButton } from './toolbar_menu_button.tsx';

/**
 * Stands in where a sample needs a handler. It isn't the same as leaving the handler out:
 * `PrimaryTextButton`, for one, is disabled without `onPressed`, which is how "Not yet" comes to
 * be drawn.
 */
const nothing = () => {};

export default function Buttons() {
  // Holds the CSS text itself, not a resolved colour, and is compared with `===`. So the first
  // value must be spelt exactly as one of the options below, or nothing is ticked at the start.
  // Here it ticks Purple; a tap on Blue stores `var(--tint9)`, and the next render moves the tick
  // there.
  const [color, setColor] = useState('var(--tint1)');
  // The sizes are mapped over `as const`, because a plain array would widen them to `string`,
  // which the `size` prop doesn't take. Each size gives one pair of buttons and serves as its key,
  // so the three sizes make six buttons, and "Not yet" follows at the default size. The row of OK
  // and Cancel sits in a box of full width, since its alignment to the end only shows where there
  // is room to spare.
  return (
    <>
      <Sample name="RoundedTextButton">
        <RoundedTextButton title="Start without an account" height={56} radius={8} onPressed={nothing} />
        <RoundedTextButton
          title="Continue with Google"
          height={48}
          fillColor="transparent"
          textColor="var(--text-strong)"
          leftIcon={<SvgIcon icon="40x/google_mark" size={20} keepColors />}
          onPressed={nothing}
        />
      </Sample>
      <Sample name="PlainTextButton, without a tap, CompactTextButton">
        <PlainTextButton text="Restore all" style={{ inlineSize: 'auto' }} onPressed={nothing} />
        <PlainTextButton text="Nothing to do" style={{ inlineSize: 'auto' }} />
        <CompactTextButton label="Add" onTap={nothing} />
      </Sample>
      <Sample name="PrimaryTextButton, SecondaryTextButton: small, normal, big">
        {(['small', 'normal', 'big'] as const).map((size) => (
          <span key={size} style={{ display: 'flex', gap: 12 }}>
            <PrimaryTextButton label="Rename" size={size} onPressed={nothing} />
            <SecondaryTextButton label="Cancel" size={size} onPressed={nothing} />
          </span>
        ))}
        <PrimaryTextButton label="Not yet" />
      </Sample>
      <Sample name="OkCancelButtonRow">
        <div style={{ inlineSize: '100%' }}>
          <OkCancelButtonRow onOkPressed={nothing} onCancelPressed={nothing} />
        </div>
      </Sample>
      <Sample name="HoverIconButton: with a tooltip, 44 by 44 to a finger">
        <HoverIconButton
          width={32}
          icon={<SvgIcon icon="16x/add" size={20} />}
          tooltipText="Add"
          onPressed={nothing}
        />
        <HoverIconButton
          width={32}
          icon={<SvgIcon icon="24x/m_setting" />}
          tooltipText="Settings"
          onPressed={nothing}
        />
        <HoverIconButton width={32} icon={<SvgIcon icon="16x/more" size={20} />} tooltipText="More" />
      </Sample>
      <Sample name="RowButton">
        <RowButton fillRow leftIcon={<SvgIcon icon="16x/m_rename" />} onTap={nothing}>
          Rename
        </RowButton>
        <RowButton
          fillRow
          showDefaultBorder
          leftIcon={<SvgIcon icon="16x/document" />}
          rightIcon={<SvgIcon icon="16x/arrow_right" />}
          onTap={nothing}
        >
          With a border and two icons
        </RowButton>
        <div style={{ inlineSize: '100%' }}>
          <RowButton
            fillRow
            pressReach={10}
            margin="10px 0"
            leftIcon={<SvgIcon icon="16x/document" size={20} />}
            leftIconSize={20}
            onTap={nothing}
            actions={
              <HoverIconButton
                width={32}
                icon={<SvgIcon icon="24x/add" size={20} />}
                tooltipText="Add a page"
                onPressed={nothing}
              />
            }
          >
            A row with its own action
          </RowButton>
        </div>
      </Sample>
      <Sample name="ColorOptionList">
        <div style={{ inlineSize: '100%' }}>
          <ColorOptionList
            options={[
              { color: 'var(--tint1)', name: 'Purple' },
              { color: 'var(--tint5)', name: 'Yellow' },
              { color: 'var(--tint9)', name: 'Blue' },
            ]}
            isSelected={(each) => each === color}
            onTap={(option) => setColor(option.color)}
          />
        </div>
      </Sample>
      <Sample name="MobileToolbarMenuButton">
        <MobileToolbarMenuButton size={[76, 52]} label="Heading 1" icon="16x/m_aa_h1" onTap={nothing} />
        <MobileToolbarMenuButton
          size={[76, 52]}
          label="Bold"
          icon="16x/m_aa_bold"
          isSelected
          onTap={nothing}
        />
        <MobileToolbarMenuButton
          size={[76, 52]}
          label="Indent"
          icon="16x/m_aa_indent"
          iconState={false}
          onTap={nothing}
        />
        <MobileToolbarMenuButton
          size={[76, 52]}
          label="Color"
          icon="16x/m_aa_color"
          showDownArrow
          onTap={nothing}
        />
        <MobileToolbarMenuButton
          size={[144, 52]}
          label="Font"
          text="Poppins"
          textPadding={20}
          showRightArrow
          onTap={nothing}
        />
      </Sample>
    </>
  );
}
