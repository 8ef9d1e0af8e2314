/*
 * Gallery page that sets the text element in falling sizes, from 32 down to 12, each with its own
 * line height, and then shows the error view with a sample message.
 */
import { Sample } from '../gallery/sample.tsx';
import { ErrorView } from './error_view.tsx';
import { StyledText } from './styled_text.tsx';

/**
 * Used twice, to compare both ways of ending: cut to a single line with an ellipsis, and clamped
 * after two lines. It must stay too long for its place to show either.
 */
const long = 'Paint and light for the large room under the roof, and what the caretaker says about it';

export default function Texts() {
  return (
    <>
      <Sample name="StyledText">
        <StyledText fontSize={32} lineHeight={40} fontWeight={700} color="var(--text-strong)">
          Welcome to
        </StyledText>
        <StyledText fontSize={20} lineHeight={28} fontWeight={600} color="var(--text-strong)">
          Personal
        </StyledText>
        <StyledText
          fontSize={18}
          lineHeight={26}
          fontWeight={500}
          color="var(--text-strong)"
          overflow="ellipsis"
        >
          {long}
        </StyledText>
        <StyledText fontSize={16} lineHeight={24} maxLines={2}>
          {long}
        </StyledText>
        <StyledText fontSize={12} lineHeight={16} color="var(--text-2)">
          mira.halden@northroom.studio
        </StyledText>
      </Sample>
      <Sample name="ErrorView">
        <ErrorView message="The page is no longer there." />
      </Sample>
    </>
  );
}
