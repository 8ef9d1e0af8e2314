import { type ReactNode, useState } from 'react';

/** Draws its content anew when a mouse enters or leaves it. */
export function HoverBuilder({ builder }: { builder: (isHovering: boolean) => ReactNode }) {
  const [isHovering, setHovering] = useState(false);
  return (
    <div
      onPointerEnter={(event) => event.pointerType === 'mouse' && setHovering(true)}
      onPointerLeave={() => setHovering(false)}
    >
      {builder(isHovering)}
    </div>
  );
}
