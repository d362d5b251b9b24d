/** Finds the class of a kind of scale. A chart type may have a class of its own for it. */
import type { BaseScale } from './BaseScale.ts';
import type { ValueScale } from './ValueScale.ts';

type ScaleClass<Type extends string> = Type extends 'value'
  ? new (
      ...args: ConstructorParameters<typeof ValueScale>
    ) => ValueScale
  : new (
      ...args: never[]
    ) => BaseScale;

type ChartType = string | null | undefined;

const registrations: { chartType: ChartType; scaleType: string; scaleClass: unknown }[] = [];

const ScalesFactory = {
  /** Without a chart type the class serves every chart. */
  register<Type extends string>(
    chartType: ChartType,
    scaleType: Type,
    scaleClass: ScaleClass<Type>,
  ): void {
    registrations.push({ chartType, scaleType, scaleClass });
  },

  /** The newest class for that chart type, else the newest general one. */
  getScale<Type extends string>(chartType: ChartType, scaleType: Type): ScaleClass<Type> | null {
    const ofType = registrations.filter((entry) => entry.scaleType === scaleType);
    const found =
      ofType.findLast((entry) => entry.chartType && entry.chartType === chartType) ??
      ofType.findLast((entry) => !entry.chartType);
    return found ? (found.scaleClass as ScaleClass<Type>) : null;
  },
};

export default ScalesFactory;
