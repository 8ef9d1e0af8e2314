import { type ReactNode, useState } from 'react';
import { Layer } from './layer.ts';
import styles from './stack_host.module.css';
import { LayerContext } from './use_page.ts';

/** Shows a sheet, a dialog or a bar in the gallery, where nothing can be opened or closed. */
export function PreviewLayer({ height, children }: { height: number; children: ReactNode }) {
  const [held] = useState(() => ({
    layer: new Layer('preview', { draw: () => null, isPage: false, motion: 'none' }, async () => false),
    settle: () => {},
  }));
  return (
    <div className={styles.host} style={{ height }}>
      <LayerContext value={held}>{children}</LayerContext>
    </div>
  );
}
