import type { AxisModule } from '../axis/contract.ts';
import type { Module } from '../contract.ts';

export type AxisName = 'xAxis' | 'xAxis2' | 'yAxis' | 'yAxis2' | 'zAxis';

export type PartName = AxisName | 'plot' | 'dataLabel' | 'background';

/** What stands in the main area of a chart, as far as its type has it. */
export type XYModules = { [Name in PartName]?: Name extends AxisName ? AxisModule : Module };
