import { recordFrom } from '~/editor/core/json_shape.ts';

/** What a page says of itself. */
export type LinkPreviewData = {
  readonly title: string | null;
  readonly description: string | null;
  /** The whole address of a picture on the web. */
  readonly imageUrl: string | null;
};

export const saysNothing = ({ title, description, imageUrl }: LinkPreviewData): boolean =>
  !title && !description && !imageUrl;

/** Null for a text that holds no preview. */
export function linkPreviewDataFrom(json: string): LinkPreviewData | null {
  try {
    const record = recordFrom(JSON.parse(json), 'A preview');
    const text = (value: unknown) => (typeof value === 'string' ? value : null);
    return {
      title: text(record.title),
      description: text(record.description),
      imageUrl: text(record.imageUrl),
    };
  } catch {
    return null;
  }
}
