/*
 * Describes drawn category labels by reading their context and geometry back from the SVG cells.
 * Each cell is placed in a grid by the layer and index in its context, whatever the order of the
 * cells, so undrawn ones leave gaps.
 */
import type { Box } from '../../../../ui/dom/Geometry.ts';
import type { CategoryLabelContext } from '../../../chart/components/axis/renderer/drawCategoryLabel.ts';
import DataGraphics from '../../common/util/DataGraphics.ts';
import GeometryUtils from '../../common/util/GeometryUtils.ts';
import GraphicModelUtil from '../../common/util/GraphicModelUtil.ts';
import Picture from './Picture.ts';
import type { LabelRecord } from './records.ts';

const NAME = 'categoryAxis.labelItem';

/** The records of a category axis' labels, by layer and then by cell. */
function labelRecords(picture: Picture, cells: SVGGraphicsElement[], axis: Box): LabelRecord[][] {
  const rows: LabelRecord[][] = [];

  for (const cell of cells) {
    const { layer, _cellIndex, ctx } = DataGraphics.getContext<CategoryLabelContext>(cell)!;

    (rows[layer] ??= [])[_cellIndex] = {
      ...placeOf(picture, cell, axis),
      context: { ...ctx },
      index: [layer, _cellIndex],
      hasCustomRenderer: Picture.isCustom(cell.lastChild),
    };
  }
  return rows;
}

/** A label is where its background is. One that is turned takes the upright box around that. */
function placeOf(picture: Picture, cell: SVGGraphicsElement, axis: Box) {
  const background = cell.querySelector('rect');
  if (!background) {
    return { ...Picture.record(NAME, picture.boxOf(cell)), visible: false };
  }
  const [angle] = GraphicModelUtil.getRotation(cell) ?? [];
  const [skew] = GraphicModelUtil.getSkewX(background) ?? [];
  const { a, b, c, d, e, f } = picture.matrixOf(background);
  const own = GeometryUtils.getBBox(background);
  const corners = [own.y, own.y + own.height].flatMap((y) =>
    [own.x, own.x + own.width].map((x) => ({ x: a * x + c * y + e, y: b * x + d * y + f })),
  );
  // An unturned label is only shifted by `e` and `f`, so a skew does not widen its box. Turned by
  // 90 degrees, a 40 by 10 background with its corner at (100, 50) gets a box at (90, 50), 10 wide
  // and 40 high.
  const box =
    angle === undefined
      ? { ...own, x: own.x + e, y: own.y + f }
      : GeometryUtils.union(corners.map((corner) => ({ ...corner, width: 0, height: 0 })))!;

  return {
    ...Picture.record(NAME, box, axis),
    displayText: Picture.linesOf(cell),
    ...(angle !== undefined && { rotation: { r: angle, ...own, ...corners[0] } }),
    ...(skew !== undefined && { skewX: { r: skew, x: box.x - box.y * c, y: box.y } }),
  };
}

export default labelRecords;
