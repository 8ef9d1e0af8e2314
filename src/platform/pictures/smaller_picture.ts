/** In pixels. A mail shows none larger. */
const longestSide = 1600;
/** How many pixels of a photo fit into a byte. */
const pixelsInByte = 4;

/** The picture with fewer pixels, so that it has about so many bytes; the picture itself where that makes it no smaller. */
export async function smallerPicture(picture: Blob, bytes: number): Promise<Blob> {
  // A GIF may be animated.
  if (picture.type === 'image/gif') return picture;
  const whole = await createImageBitmap(picture);
  const { width, height } = whole;
  const scale = Math.min(
    1,
    longestSide / Math.max(width, height),
    Math.sqrt((bytes * pixelsInByte) / (width * height)),
  );
  const canvas = new OffscreenCanvas(Math.ceil(width * scale), Math.ceil(height * scale));
  const context = canvas.getContext('2d')!;
  // JPEG has no transparency: transparent parts would be black.
  context.fillStyle = 'white';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.imageSmoothingQuality = 'high';
  context.drawImage(whole, 0, 0, canvas.width, canvas.height);
  whole.close();
  const smaller = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.8 });
  return smaller.size < picture.size ? smaller : picture;
}
