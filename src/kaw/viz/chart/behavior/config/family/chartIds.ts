import ChartTypeUtils from '../../../components/util/ChartTypeUtils.ts';
import chartTypes from '../../../metadata/chartTypes.ts';

/** By the name of a type; the first that matches decides. Waterfalls and cells are painted as bars. */
const FAMILIES = {
  comb: /combination/,
  line: /line/,
  area: /area/,
  pie: /pie|donut/,
  scatter: /scatter|bubble/,
  bullet: /bullet/,
  radar: /radar/,
  bar: /./,
};

export type Family = keyof typeof FAMILIES;

/** Which charts paint their data points in the same way. */
const chartIds = {
  of(family: Family): string[] {
    const familyOf = (type: string) => Object.values(FAMILIES).find((name) => name.test(type));
    const types = [...chartTypes.keys()].filter((type) => familyOf(type) === FAMILIES[family]);

    return ChartTypeUtils.addTrellisType(types.map((type) => `info/${type}`));
  },

  /** Those of a family that have an axis of time. */
  overTime(family: Family): string[] {
    return chartIds.of(family).filter((id) => id.includes('timeseries'));
  },
};

export default chartIds;
