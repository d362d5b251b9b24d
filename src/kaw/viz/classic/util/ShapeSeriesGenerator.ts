import type { OrdinalScale } from '../svg/ordinalScale.ts';
import scale from '../svg/scale.ts';

const ShapeSeriesGenerator = {
  /** The default shapes of markers, each call as a new scale that gives them out in turn. */
  kawShapes: (): OrdinalScale<string> =>
    scale
      .ordinal<string>()
      .range([
        'circle',
        'diamond',
        'triangleUp',
        'triangleDown',
        'triangleLeft',
        'triangleRight',
        'cross',
        'intersection',
      ]),
};

export default ShapeSeriesGenerator;
