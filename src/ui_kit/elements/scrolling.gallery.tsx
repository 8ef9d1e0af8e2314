/*
 * Gallery page for scrolling and waiting elements; the strip is 900 wide so that it overflows any
 * narrower place and the bar appears, while the ring is drawn both by default and with its own
 * size and stroke.
 */
import { Sample } from '../gallery/sample.tsx';
import { ProgressRing } from './progress_ring.tsx';
import { ScrollbarOverlay } from './scrollbar_overlay.tsx';
import { Waiting } from './waiting.tsx';

export default function Scrolling() {
  return (
    <>
      <Sample name="ScrollbarOverlay">
        <ScrollbarOverlay axis="horizontal">
          <div style={{ inlineSize: 900, blockSize: 48, background: 'var(--sunken)', borderRadius: 8 }} />
        </ScrollbarOverlay>
      </Sample>
      <Sample name="ProgressRing">
        <ProgressRing />
        <ProgressRing size={16} stroke={2} />
      </Sample>
      <Sample name="Waiting">
        <Waiting />
      </Sample>
    </>
  );
}
