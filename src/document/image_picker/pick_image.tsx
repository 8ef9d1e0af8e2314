import type { AddedPicture } from '~/ui_kit/pictures/add_picture.ts';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { UploadImageMenu } from './upload_image_menu.tsx';

export type PickedImage =
  /** One that the app keeps itself, once it has been read. Undefined when it can't be: the person has been told. */
  | { readonly kind: 'own'; readonly arrival: Promise<AddedPicture | undefined> }
  /** One of the web. */
  | { readonly kind: 'web'; readonly url: string }
  /** As documents store it. */
  | { readonly kind: 'color'; readonly color: string };

interface PickImageOptions {
  title: string;
  withColors?: boolean;
  /** The colour that is chosen already. */
  color?: string | undefined;
}

/** The one way in which people choose a picture. Undefined when they choose none. */
export const pickImage = ({
  title,
  withColors = false,
  color,
}: PickImageOptions): Promise<PickedImage | undefined> =>
  openSheet<PickedImage>(
    (close) => <UploadImageMenu withColors={withColors} color={color} onPicked={close} />,
    {
      title,
      withHeader: true,
      withCloseButton: true,
      withDragHandle: true,
      withDivider: false,
      backgroundColor: 'var(--raised)',
    },
  );
