import { draw, type Drawing } from './draw';

/** Photos of 12 megapixels and more would hold up the page, so they are drawn here. */
onmessage = async ({ data: { id, ...drawing } }: MessageEvent<Drawing & { id: number }>) => {
  try {
    const source = await createImageBitmap(drawing.picture);
    const canvas = new OffscreenCanvas(1, 1);
    draw(drawing, source, canvas);
    source.close();
    postMessage({ id, picture: await canvas.convertToBlob(drawing) });
  } catch (error) {
    postMessage({ id, error: String(error) });
  }
};
