import type { BehaviorTable } from '../../framework/interaction/types.ts';

/** The tables for every chart type. The handlers of one event run in this order. */
// biome-ignore format: one table a line
const DefaultBehavior: readonly BehaviorTable[] = [
  // selection

  // data points

  // axes, legends and the plot

  // tooltips

  // keyboard
];

export default DefaultBehavior;
