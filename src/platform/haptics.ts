import { isPackaged } from './packaged.ts';

/** `impact` is a short knock, as when a dragged thing finds a place; `tick` the lightest one, as when a selection grows by a letter. */
type Haptic = 'impact' | 'tick';

const milliseconds: Record<Haptic, number> = { impact: 20, tick: 5 };

/** Lets the device answer the finger. Silent where it can't. */
export function giveHaptic(haptic: Haptic): void {
  if (!isPackaged()) {
    navigator.vibrate?.(milliseconds[haptic]);
    return;
  }
  import('@capacitor/haptics')
    .then(({ Haptics, ImpactStyle }) =>
      Haptics.impact({ style: haptic === 'impact' ? ImpactStyle.Medium : ImpactStyle.Light }),
    )
    .catch(() => {});
}
