import type { AxisModule } from '../axis/contract.ts';
import operationsOf from '../operationsOf.ts';
import type { XYModules } from './modules.ts';

/** The first value axis in this order has the primary values. */
const ORDER = ['xAxis', 'yAxis', 'xAxis2', 'yAxis2'] as const;

/** What a plot calls the parts of its value axes. */
const VALUE_AXES = [
  { range: 'primaryDataRange', title: 'primaryAxisTitle', scales: ['primaryScale'] },
  { range: 'secondDataRange', title: 'secondAxisTitle', scales: ['secondScale', 'secondaryScale'] },
];

/** Two of these axes can show different members. */
const CATEGORY_SCALES = ['categoryScale', 'secondCategoryScale'];

const joinAxes = {
  /** Also tells the axes their scales, titles and colours. The plot's size has to be set. */
  all(modules: XYModules): void {
    joinAxes.fixRanges(modules);
    joinAxes.toPresentScales(modules);
  },

  /** Tells the plot which ranges the user has fixed on the axes. */
  fixRanges(modules: XYModules): void {
    const plot = operationsOf(modules.plot);

    for (const [index, axis] of valueAxesOf(modules).entries()) {
      plot[VALUE_AXES[index].range]?.(axis.range() ?? null);
    }
  },

  /** Leaves the plot as it is, so that what fingers have stretched stays so. */
  toPresentScales(modules: XYModules): void {
    const plot = operationsOf(modules.plot);

    for (const [index, axis] of valueAxesOf(modules).entries()) {
      const { title, scales } = VALUE_AXES[index];
      const scale = scales.find((name) => plot[name]);

      axis.title(plot[title]?.());
      axis.color?.(modules.plot?.axisColor?.(index));
      axis.shares?.(modules.plot?.isPercentage?.() ?? false);
      axis.scale(scale && plot[scale]?.());
    }
    for (const [index, axis] of axesOf(modules).filter(joinAxes.isCategory).entries()) {
      const name = CATEGORY_SCALES.slice(0, index + 1).findLast((one) => plot[one]);
      axis.columns?.(modules.plot?.categoryColumns?.(index) ?? null);
      axis.scale(name && plot[name]?.());
    }
  },

  isCategory: (axis: AxisModule): boolean => axis.properties().type === 'category',
};

function axesOf(modules: XYModules): AxisModule[] {
  return ORDER.flatMap((name) => modules[name] ?? []);
}

function valueAxesOf(modules: XYModules): AxisModule[] {
  return axesOf(modules)
    .filter((axis) => !joinAxes.isCategory(axis))
    .slice(0, VALUE_AXES.length);
}

export default joinAxes;
