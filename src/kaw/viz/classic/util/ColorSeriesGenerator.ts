import GlobalConstants from '../modules/GlobalConstants.ts';
import type { OrdinalScale } from '../svg/ordinalScale.ts';
import scale from '../svg/scale.ts';

const { KAWColorSingleAxis, KAWColorDualAxis1, KAWColorDualAxis2 } = GlobalConstants.COLOR;

/** The default palettes, each call as a new scale that gives its colours out in turn. */
const ColorSeriesGenerator = {
  kaw32: () => colorsOf(KAWColorSingleAxis),
  kaw32dualaxis1: () => colorsOf(KAWColorDualAxis1),
  kaw32dualaxis2: () => colorsOf(KAWColorDualAxis2),
};

function colorsOf(palette: readonly string[]): OrdinalScale<string> {
  return scale.ordinal<string>().range(palette);
}

export default ColorSeriesGenerator;
