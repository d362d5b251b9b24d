import type { Size } from '../../../ui/dom/Geometry.ts';

/** What the chart application asks of the parts that it does not make itself. */

export interface GraphicModel {
  setChartSize(size: Size): void;
  destroy(): void;
}
