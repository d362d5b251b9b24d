/*
 * Turns a list of marks into one group of bar shapes, in list order, so later marks cover earlier
 * ones. Each shape is drawn at the origin by the shared bar drawer and then moved into place by a
 * transform.
 */
import Selection from '../../../framework/common/svg/Selection.ts';
import ColorUtils from '../../../framework/common/util/ColorUtils.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type { Box } from '../contracts.ts';
import BarShapes from '../plots/column/BarShapes.ts';
import type { DataPointRenderer, ShapeConfig } from '../plots/types.ts';
import createBarRenderer from './createBarRenderer.ts';

/** A rectangle of a bullet, from the bullet's origin. */
export interface BulletMark extends Box {
  className: string;
  fill: string;
  isNegative: boolean;
}

const { actualValues: ACTUAL, targetValues: TARGET } = Constants.CSS.CLASS.BULLET;

const drawBar = createBarRenderer({ borderedThickness: 2 });

/** Draws the marks of one bullet. Only the bar of the actual value takes a pattern. */
const BulletRenderer: DataPointRenderer = ({
  marks = [],
  graphic,
  effectManager,
  horizontal = false,
}: ShapeConfig) => {
  const bullet = Selection.create('g');

  for (const { x, y, width, height, className, fill, isNegative } of marks) {
    // Plain marks get only a size and a fill and bypass the effect manager, so a fill that is
    // already a reference is not registered again.
    const isPlain = className === TARGET || ColorUtils.isLocalReference(fill);
    const pattern = className === ACTUAL ? graphic.pattern : undefined;
    // The mark's values follow the spread so that they win over those of the whole bullet.
    const own = isPlain ? { width, height, fill } : { ...graphic, width, height, fill, pattern };
    const path = pattern === 'noFill' ? BarShapes.outline(own, horizontal) : undefined;
    const shape = drawBar({
      graphic: own,
      effectManager: isPlain ? undefined : effectManager,
      horizontal,
      path,
    })!;

    // The mirror stands after the translation, so it acts first, in the bar's own coordinates, and
    // does not flip the offset.
    const mirror = path && isNegative ? BarShapes.mirror(own, horizontal) : '';
    new Selection(shape).attrs({
      class: className,
      transform: `translate(${NumberUtils.round(x)}, ${NumberUtils.round(y)})${mirror}`,
    });
    bullet.node.appendChild(shape);
  }
  return bullet.node;
};

export default BulletRenderer;
