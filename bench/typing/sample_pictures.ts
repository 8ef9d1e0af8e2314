import type { NodeJson } from '~/editor/core/node.ts';
import { imageNode } from '~/editor/core/node_builders.ts';
import { storePicture } from '~/platform/pictures/picture_store.ts';
import { asked } from './sample_text.ts';

/** As many pictures as the address says, as a phone takes them, and in the app's own store. */
export async function storePictures(): Promise<NodeJson[]> {
  const [width, height] = [2000, 1500];
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d')!;
  for (let spot = 0; spot < 500; spot++) {
    context.fillStyle = `hsl(${(spot * 47) % 360} 60% 60%)`;
    context.fillRect((spot * 397) % width, (spot * 211) % height, 300, 200);
  }
  const photo = await canvas.convertToBlob({ type: 'image/jpeg' });
  const pictures: NodeJson[] = [];
  for (let count = asked('pictures'); count > 0; count--) {
    pictures.push(imageNode({ name: await storePicture(photo, 'jpg'), width, height }).toJson());
  }
  return pictures;
}
