/**
 * Makes pictures in the browser: one function draws on a canvas that never joins the page, the
 * other encodes a canvas into a blob. toBlob reports a failure by passing null instead of
 * throwing, so null becomes a rejection.
 */
export function canvasBlob(canvas: HTMLCanvasElement, type: string, quality?: number): Promise<Blob> {
  return new Promise((resolve, reject) => {
    canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('The picture is too large'))), type, quality);
  });
}

export function drawPicture(
  width: number,
  height: number,
  draw: (context: CanvasRenderingContext2D) => void,
): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('The browser cannot draw');
  // Setting a canvas's size resets its context, so this setting and the drawing have to come after
  // it.
  context.imageSmoothingQuality = 'high';
  draw(context);
  return canvas;
}
