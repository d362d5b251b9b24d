import { CropCustomShapeHistoryItem } from '../CropCustomShapeHistoryItem.ts';
import { CropEllipseHistoryItem } from '../CropEllipseHistoryItem.ts';
import { CropRectangleHistoryItem } from '../CropRectangleHistoryItem.ts';
import { FilterHistoryItem } from '../FilterHistoryItem.ts';
import { FlipHistoryItem } from '../FlipHistoryItem.ts';
import type { HistoryItem } from '../HistoryItem.ts';
import type { Size } from '../picture/canvasSize.ts';
import filters from '../picture/filters.ts';
import type { Picture } from '../picture/Picture.ts';
import { ResizeHistoryItem } from '../ResizeHistoryItem.ts';
import { RotateHistoryItem } from '../RotateHistoryItem.ts';

export interface DrawingTools {
  limit(size: Size): Size;
  /** The shape to crop to, once it is there. */
  shape: CanvasImageSource | undefined;
}

/**
 * Draws one edit onto the stored picture. An edit is drawn by its entry alone, so that it looks the same
 * each time that the history is gone through.
 */
function drawEdit(entry: HistoryItem, picture: Picture, { limit, shape }: DrawingTools): void {
  if (entry instanceof ResizeHistoryItem) {
    picture.show({ width: entry.getWidth(), height: entry.getHeight() });
  } else if (entry instanceof RotateHistoryItem) {
    picture.rotate(entry.getDegrees(), limit);
  } else if (entry instanceof FlipHistoryItem) {
    picture.flip(entry.getVertical(), entry.getHorizontal());
  } else if (entry instanceof FilterHistoryItem) {
    if (filters.needPixels()) {
      const filter = { type: entry.getType(), value: entry.getValue() };
      picture.changePixels((pixels) => filters.apply(pixels, [filter]));
    }
  } else if (entry instanceof CropRectangleHistoryItem) {
    picture.crop(regionOf(entry));
  } else if (entry instanceof CropEllipseHistoryItem) {
    cropEllipse(entry, picture);
  } else if (entry instanceof CropCustomShapeHistoryItem) {
    const region = regionOf(entry);
    // the shape may be gone since: better its rectangle than nothing
    const draw =
      shape &&
      ((context: CanvasRenderingContext2D) =>
        context.drawImage(shape, 0, 0, region.width, region.height));
    picture.crop(region, draw);
  }
}

function cropEllipse(entry: CropEllipseHistoryItem, picture: Picture): void {
  const [width, height] = [entry.getWidth(), entry.getHeight()];
  const [rx, ry] = [width / 2, height / 2];
  // on whole pixels, or the picture would blur
  const [x, y] = [Math.floor(entry.getX() - rx), Math.floor(entry.getY() - ry)];

  picture.crop({ x, y, width, height }, (context) => {
    context.ellipse(rx, ry, rx, ry, 0, 0, 2 * Math.PI);
    context.fill();
  });
}

function regionOf(entry: CropRectangleHistoryItem | CropCustomShapeHistoryItem) {
  return { x: entry.getX(), y: entry.getY(), width: entry.getWidth(), height: entry.getHeight() };
}

export default drawEdit;
