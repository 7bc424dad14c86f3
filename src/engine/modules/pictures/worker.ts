import { draw, type Drawing } from './draw';

/** Draws pictures in a worker, since large photos would block the page. */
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
