import TypeUtils from '../../../framework/common/util/TypeUtils.ts';
import type PropertyManager from '../../../framework/property/PropertyManager.ts';

/** How the bars of one category share its band. */

/** The spacings are multiples of a bar's width. */
export interface BarOptions {
  /** Between single bars. */
  barSpacing?: number;
  /** Between groups of bars, and within a group. */
  groupSpacing?: number;
  innerGroupSpacing?: number;
  /** A fixed width, as a share of the band. */
  barWidth?: number;
  forBar?: boolean;
}

/** Shares of the band. */
export interface BarInfo {
  barWidth: number;
  /** Before the first bar. */
  gap: number;
  /** From the start of one bar to the start of the next. */
  itemWidth: number;
}

const FIXED_GROUP = { innerGroupSpacing: 0.125, groupSpacing: 1 };

const BarWidthUtils = {
  /** The bars are centred in the band. */
  getBarInfo(count: number, options: BarOptions): BarInfo {
    const { barSpacing = 0, groupSpacing = 0, innerGroupSpacing = 0 } = options;
    const [inner, outer] = count > 1 ? [innerGroupSpacing, groupSpacing] : [0, barSpacing];
    const widths = 1 + Math.max(count - 1, 0) * (1 + inner);
    const barWidth = options.barWidth ?? 1 / (widths + outer);

    return { barWidth, gap: (1 - barWidth * widths) / 2, itemWidth: barWidth * (1 + inner) };
  },

  /** From the chart's whole tree of properties. */
  getBarProperties(properties: PropertyManager, fixedGroupSpacing = false): BarOptions {
    const gap = properties.proxy('plotArea.gap');
    const spacing = (name: string) => {
      const value = gap.get(name);
      return TypeUtils.isNumeric(value) && Number(value) >= 0
        ? Number(value)
        : gap.getDefault<number | null>(name) || 0;
    };
    const group = fixedGroupSpacing
      ? FIXED_GROUP
      : { innerGroupSpacing: spacing('innerGroupSpacing'), groupSpacing: spacing('groupSpacing') };

    return { barSpacing: spacing('barSpacing'), forBar: true, ...group };
  },
};

export default BarWidthUtils;
