import { isPackaged } from './packaged.ts';

/** A short knock under the finger, as when a dragged thing finds a new place. Silent where the device has none. */
export function hapticImpact(): void {
  if (!isPackaged()) return void navigator.vibrate?.(20);
  void import('@capacitor/haptics')
    .then(({ Haptics, ImpactStyle }) => Haptics.impact({ style: ImpactStyle.Medium }))
    .catch(() => {});
}

/** The lightest tick, as when a selection grows by a letter. */
export function hapticTick(): void {
  if (!isPackaged()) return void navigator.vibrate?.(5);
  void import('@capacitor/haptics')
    .then(({ Haptics, ImpactStyle }) => Haptics.impact({ style: ImpactStyle.Light }))
    .catch(() => {});
}
