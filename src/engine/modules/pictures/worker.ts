import { draw, type Drawing } from './draw';

/** Photos of 12 megapixels and more would hold up the page, so they are drawn here. */
onmessage = async ({ data: { id, ...drawing } }: MessageEvent<Drawing & { id: number }>) => {
  try {
    postMessage({ id, picture: await draw(drawing) });
  } catch (error) {
    postMessage({ id, error: String(error) });
  }
};
