import type { Module } from '../contract.ts';

/** The first value axis in this order has the primary values. */
const ORDER = ['xAxis', 'yAxis', 'xAxis2', 'yAxis2'];

/** What a plot calls the parts of its value axes. */
const VALUE_AXES = [
  { range: 'primaryDataRange', title: 'primaryAxisTitle', scales: ['primaryScale'] },
  { range: 'secondDataRange', title: 'secondAxisTitle', scales: ['secondScale', 'secondaryScale'] },
];

/**
 * Tells the plot which ranges the user has fixed on the axes, and the axes their scales and titles. The
 * plot's size has to be set.
 */
function joinAxes(modules: Readonly<Record<string, Module>>): void {
  const { plot } = modules;
  const axes = ORDER.flatMap((name) => modules[name] ?? []);
  const isCategory = (axis: Module) => axis.properties().type === 'category';
  const valueAxes = axes.filter((axis) => !isCategory(axis)).slice(0, VALUE_AXES.length);

  for (const [index, axis] of valueAxes.entries()) {
    plot?.[VALUE_AXES[index].range]?.(axis.range() ?? null);
  }
  for (const [index, axis] of valueAxes.entries()) {
    const { title, scales } = VALUE_AXES[index];
    const scale = scales.find((name) => plot?.[name]);

    axis.title(plot?.[title]?.());
    axis.scale(scale && plot?.[scale]());
  }
  for (const axis of axes.filter(isCategory)) {
    axis.scale(plot?.categoryScale?.());
  }
}

export default joinAxes;
