import type { Attributes } from './attributes.ts';
import { Delta } from './delta.ts';
import { Node } from './node.ts';

type Parts = {
  attributes?: Attributes;
  text?: string;
  delta?: Delta;
  textDirection?: string;
  children?: readonly Node[];
};

/** The plain block of text that edits make wherever nothing else is asked for. */
export const paragraphNode = ({
  attributes,
  text = '',
  delta = new Delta().insert(text),
  textDirection,
  children,
}: Parts = {}): Node =>
  new Node({
    type: 'paragraph',
    attributes: { delta: delta.toJson(), ...attributes, ...(textDirection && { textDirection }) },
    children,
  });

interface PictureParts {
  /** As the store names it, or an address of the web. */
  name: string;
  /** In pixels, where that's known. */
  width?: number;
  height?: number;
}

/** What a block says of a picture that is new in it. */
export const pictureAttributes = ({ name, width, height }: PictureParts): Attributes => ({
  url: name,
  // The text below needn't wait for the picture to know its place.
  ratio: width && height ? Number((width / height).toFixed(4)) : null,
  // A small one isn't blown up.
  width: width && width < widestPage ? width : null,
});

const widestPage = 480;

export const imageNode = (picture: PictureParts): Node =>
  new Node({ type: 'image', attributes: { ...pictureAttributes(picture), align: 'center' } });

/** A line that somebody can begin to write in. */
export const isEmptyLine = (node: Node | null | undefined): boolean =>
  node?.type === 'paragraph' && !node.delta?.length && !node.childAt(0);
