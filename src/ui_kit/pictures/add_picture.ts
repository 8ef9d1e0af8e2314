import { makeFailure, makeSuccess, type Result } from '~/base/result.ts';
import { logError } from '~/bridge/log.ts';
import { largestPicture } from '~/platform/pictures/picture_limits.ts';
import { type PictureKind, storePicture } from '~/platform/pictures/picture_store.ts';
import { showMessage } from '../message_bar/messages.ts';
import { t } from '../translations/index.ts';

export interface AddedPicture {
  /** Under which documents have it. */
  readonly name: string;
  readonly width: number;
  readonly height: number;
}

/**
 * The one way by which a picture comes into the app, wherever it's from. It is stored when this ends well;
 * else a sentence says what is wrong with it.
 */
export async function addPicture(content: Blob): Promise<Result<AddedPicture, string>> {
  if (content.size > largestPicture) {
    return makeFailure(t('document.imageBlock.uploadImageErrorImageSizeTooBig'));
  }
  try {
    // What a phone hands out may be gone a moment later: from here on it's the app's own.
    const bytes = await content.arrayBuffer();
    const kind = kindOf(new Uint8Array(bytes, 0, Math.min(bytes.byteLength, 12)));
    const copy = kind && new Blob([bytes], { type: types[kind] });
    const size = copy && (await sizeOf(copy));
    if (!size) return makeFailure(t('document.imageBlock.error.unknownKind'));
    return makeSuccess({ name: await storePicture(copy, kind), ...size });
  } catch (error) {
    logError(error);
    const isFull = error instanceof DOMException && error.name === 'QuotaExceededError';
    return makeFailure(t(`document.imageBlock.error.${isFull ? 'noRoom' : 'notStored'}`));
  }
}

/** Adds a picture that the person has chosen. Undefined when they are told that it can't be taken. */
export async function addChosenPicture(content: Blob): Promise<AddedPicture | undefined> {
  const added = await addPicture(content);
  if (added.kind === 'success') return added.value;
  showMessage(added.failure);
  return undefined;
}

const types: Readonly<Record<PictureKind, string>> = {
  png: 'image/png',
  jpg: 'image/jpeg',
  gif: 'image/gif',
  webp: 'image/webp',
};

/** A file's name and type can be wrong; its first bytes are what browsers go by. */
function kindOf(bytes: Uint8Array): PictureKind | undefined {
  const start = String.fromCharCode(...bytes);
  if (start.startsWith('\x89PNG\r\n\x1a\n')) return 'png';
  if (start.startsWith('\xff\xd8\xff')) return 'jpg';
  if (/^GIF8[79]a/.test(start)) return 'gif';
  return /^RIFF.{4}WEBP/s.test(start) ? 'webp' : undefined;
}

/** As it is shown; undefined when the browser can't read it. */
async function sizeOf(content: Blob): Promise<{ width: number; height: number } | undefined> {
  const image = new Image();
  image.src = URL.createObjectURL(content);
  try {
    await image.decode();
    return { width: image.naturalWidth, height: image.naturalHeight };
  } catch {
    return undefined;
  } finally {
    URL.revokeObjectURL(image.src);
  }
}
