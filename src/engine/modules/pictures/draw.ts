export interface Mark { text: string; x: number; y: number; size: number; colour: string }
export interface Box { left: number; top: number; width: number; height: number }
export interface Drawing {
  picture: Blob;
  /** Larger pictures are made to fit, smaller ones stay as they are. */
  limit?: number;
  /** More of them don't fit on this browser's canvas. */
  mostPixels?: number;
  /** Only this part is kept, in the picture's own pixels. */
  cut?: Box;
  mark?: Mark;
  type: 'image/jpeg' | 'image/png';
  quality: number;
}

/** A mark's measures hold for a picture of this width and grow and shrink with it. */
const MARKED_WIDTH = 3072;

/** Draws a picture anew: upright, scaled, cut and marked. */
export function draw({ limit = Infinity, mostPixels = Infinity, cut, mark }: Drawing, source: ImageBitmap | HTMLImageElement, canvas: OffscreenCanvas | HTMLCanvasElement) {
  const { left, top, width, height } = cut ?? { left: 0, top: 0, width: source.width, height: source.height };
  const scale = Math.min(1, limit / Math.max(width, height), Math.sqrt(mostPixels / (width * height)));
  canvas.width = Math.round(width * scale);
  canvas.height = Math.round(height * scale);
  const pen = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D | CanvasRenderingContext2D;
  pen.drawImage(source, left, top, width, height, 0, 0, canvas.width, canvas.height);
  if (mark) {
    const unit = canvas.width / MARKED_WIDTH;
    pen.fillStyle = mark.colour;
    pen.font = `${mark.size * unit}px sans-serif`;
    // A long text is written narrower.
    pen.fillText(mark.text, mark.x * unit, mark.y * unit, canvas.width - mark.x * unit);
  }
}
