/*
 * Describes the drawn labels of a category axis as a grid of records, addressed by the layer and
 * cell index in each label's context. The place comes from the label's background, in one of two
 * ways: an unturned label takes the drawn box, a turned one a box of its cell's size set at the
 * pivot.
 */
import type { Box } from '../../../ui/dom/Geometry.ts';
import type { LabelRecord } from '../../framework/chartmodel/graphicRecords.ts';
import DataGraphics from '../../framework/common/util/DataGraphics.ts';
import GeometryUtils from '../../framework/common/util/GeometryUtils.ts';
import GraphicModelUtil from '../../framework/common/util/GraphicModelUtil.ts';
import type { Matrix } from '../../framework/common/util/SVG.ts';
import type { CategoryLabelContext } from '../components/axis/renderer/drawCategoryLabel.ts';
import Picture from './Picture.ts';

type CellSize = Pick<CategoryLabelContext, 'cellWidth' | 'cellHeight'>;

const NAME = 'categoryAxis.labelItem';

/** The records of a category axis' labels, by layer and then by cell. */
function labelRecords(picture: Picture, cells: SVGGraphicsElement[], axis: Box): LabelRecord[][] {
  const rows: LabelRecord[][] = [];

  for (const cell of cells) {
    const context = DataGraphics.getContext<CategoryLabelContext>(cell)!;
    const { layer, _cellIndex, ctx } = context;

    (rows[layer] ??= [])[_cellIndex] = {
      ...placeOf(picture, cell, context, axis),
      context: { ...ctx },
      index: [layer, _cellIndex],
      hasCustomRenderer: Picture.isCustom(cell.lastChild),
    };
  }
  return rows;
}

/** A label is where its background is. */
function placeOf(picture: Picture, cell: SVGGraphicsElement, size: CellSize, axis: Box) {
  const background = cell.querySelector('rect');
  if (!background) {
    // Without a background the record is marked as not visible and carries no displayText.
    return { ...Picture.record(NAME, picture.boxOf(cell)), visible: false };
  }
  const rotation = GraphicModelUtil.getRotation(cell);
  const [skew] = GraphicModelUtil.getSkewX(background) ?? [];
  const matrix = picture.matrixOf(background);
  const turned = rotation && turnedPlaceOf(background, matrix, rotation, size);
  const box = turned?.box ?? picture.boxOf(background);

  // The x of the skew is where the box would start before skewing about the root's origin: for x =
  // 100, y = 200 and c = 0.5 it is 0, and 0 + 0.5 * 200 leads back to 100.
  return {
    ...Picture.record(NAME, box, axis),
    displayText: Picture.linesOf(cell),
    ...(turned && { rotation: turned.rotation }),
    ...(skew !== undefined && { skewX: { r: skew, x: box.x - box.y * matrix.c, y: box.y } }),
  };
}

/** A turned label has the box of its cell, which begins on the side of the point that it turns about. */
function turnedPlaceOf(
  background: SVGGraphicsElement,
  { a, b, c, d, e, f }: Matrix,
  [r, pivotX, pivotY]: number[],
  { cellWidth: width, cellHeight: height }: CellSize,
) {
  const toRoot = (x: number, y: number) => ({ x: a * x + c * y + e, y: b * x + d * y + f });
  const own = GeometryUtils.getBBox(background);
  const pivot = toRoot(pivotX, pivotY);
  const corners = [own.y, own.y + own.height].flatMap((y) =>
    [own.x, own.x + own.width].map((x) => toRoot(x, y)),
  );
  const top = Math.min(...corners.map(({ y }) => y));
  const bottom = Math.max(...corners.map(({ y }) => y));
  // The label hangs down if its pivot is nearer to its top. With the pivot at 300, corners from
  // 298 to 360 start the box at 298; corners from 240 to 302 and a height of 50 start it at 302 -
  // 50 = 252.
  const hangsDown = pivot.y - top < bottom - pivot.y;

  // The corner is spread last: it replaces the x and y of the untransformed box by its top left
  // corner in root coordinates, while width and height stay unturned.
  return {
    box: { x: pivot.x - width / 2, y: hangsDown ? top : bottom - height, width, height },
    rotation: { r, ...own, ...corners[0] },
  };
}

export default labelRecords;
