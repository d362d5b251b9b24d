/*
 * Draws one chart with the mouse as its device, subscribes to its selection events, and hands out
 * short functions that read its state in terms of the number n. The record of events and the
 * functions all belong to that one chart. The six default rows pair up: n and n + 3 share a city,
 * while 1 to 3 share the year 2023 and 4 to 6 the year 2024.
 */
import { vi } from 'vitest';
import merge from '../../../../../src/kaw/base/util/merge.ts';
import type { SelectionResult } from '../../../../../src/kaw/viz/chart/behavior/config/handler/SelectionAPIHandler.ts';
import type { DataContext } from '../../../../../src/kaw/viz/framework/chartmodel/types.ts';
import DataGraphics from '../../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import type { PropertyTree } from '../../../../../src/kaw/viz/framework/core/options.ts';
import { useDevice } from '../../../../support/chartInput.ts';
import { type ChartRequest, createChart } from '../../../../support/charts.ts';

/** Charts under a mouse whose data points are known by their values of the measure "n". */

export const CITIES = {
  type: 'column',
  rows: [
    { city: 'Oslo', year: 2023, n: 1 },
    { city: 'Rome', year: 2023, n: 2 },
    { city: 'Bern', year: 2023, n: 3 },
    { city: 'Oslo', year: 2024, n: 4 },
    { city: 'Rome', year: 2024, n: 5 },
    { city: 'Bern', year: 2024, n: 6 },
  ],
  bindings: { categoryAxis: ['city'], color: ['year'], valueAxis: ['n'] },
};

export interface Report {
  type: string;
  /**
   * The target is null for a point that is selected but not drawn, such as one scrolled out of
   * view.
   */
  data: { target: Element | null; data: DataContext }[];
}

export function selectable(interaction: PropertyTree = {}, request: Partial<ChartRequest> = {}) {
  useDevice('mouse');
  // Merged here and placed last in the request, because spreading request.properties alone would
  // lose the interaction settings.
  const properties = merge({ interaction }, request.properties);
  const { chart, svg, view } = createChart({ ...CITIES, ...request, properties });
  const { service } = chart.app._runtime._interaction!;
  // NaN for a node without data. NaN equals no number, so point passes over such a node.
  const numberOf = (node: Element) => Number(DataGraphics.getContext(node)?.n);
  const nodes = (selector: string) => [...svg.querySelectorAll(selector)];

  /** "+1" for a selected point and "-1" for a deselected one, in the order of the events. */
  const told: string[] = [];
  const listener = vi.fn<(report: Report) => void>();
  for (const [name, sign] of Object.entries({ selectData: '+', deselectData: '-' })) {
    chart.on(name, (report: Report) => {
      // Recorded before the listener runs, so the entry is there even if the listener destroys the
      // chart.
      told.push(...report.data.map(({ data }) => `${sign}${data?.n}`));
      listener(report);
    });
  }

  return {
    chart,
    svg,
    view,
    service,
    told,
    listener,
    ground: () => svg.querySelector('.v-plot-bound')!,
    // Searched for at each call, since an update may replace the nodes. A point that is not drawn
    // gives undefined despite the !.
    point: (n: number) => nodes('.v-datapoint').find((node) => numberOf(node) === n)!,
    result: () => chart.selection() as SelectionResult,
    selected: () => (chart.selection() as SelectionResult).map(({ data }) => data.n),
    // In document order, whereas selected keeps the order of the selection itself.
    marked: (state = 'selected') => nodes(`.v-datapoint-${state}`).map(numberOf),
    isDimmed: () => svg.querySelector('.v-datapoint-group')!.hasAttribute('fill-opacity'),
  };
}

/** As `selection` takes them. */
export function points(...values: number[]) {
  return values.map((n) => ({ data: { n } }));
}
