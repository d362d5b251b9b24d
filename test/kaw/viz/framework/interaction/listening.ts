/*
 * Helpers for tests that need a chart with a behaviour of their own. The rows are registered
 * first, and the chart then names that behaviour in its properties.
 */
import { onTestFinished } from 'vitest';
import BehaviorFactory from '../../../../../src/kaw/viz/framework/interaction/BehaviorFactory.ts';
import BehaviorManager from '../../../../../src/kaw/viz/framework/interaction/BehaviorManager.ts';
import type { BehaviorTable } from '../../../../../src/kaw/viz/framework/interaction/types.ts';
import { createChart } from '../../../../support/charts.ts';

export function register(id: string, table: BehaviorTable): void {
  BehaviorManager.register(id, BehaviorFactory.buildBehavior([table]));
  // The registry is shared between tests, so the entry goes when the test ends. This hook works
  // just while a test is running.
  onTestFinished(() => void BehaviorManager.unregister(id));
}

/** A column chart that runs just these rows. */
export function chartWith(table: BehaviorTable, interaction: object = {}) {
  register('tried', table);
  const { chart, svg } = createChart({
    type: 'column',
    rows: [
      { city: 'Oslo', sales: 3 },
      { city: 'Rome', sales: 5 },
    ],
    bindings: { categoryAxis: ['city'], valueAxis: ['sales'] },
    properties: { interaction: { behaviorType: 'tried', ...interaction } },
  });
  // Searches from the parent of the svg, which includes layers beside it. A missing element still
  // gives null, despite the type.
  const find = (selector: string) => svg.parentElement!.querySelector(selector)!;

  return { chart, svg, find, service: chart.app._runtime._interaction!.service };
}
