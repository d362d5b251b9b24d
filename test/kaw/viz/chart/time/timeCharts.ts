import { expect, onTestFinished } from 'vitest';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import merge from '../../../../../src/kaw/base/util/merge.ts';
import type { PropertyTree } from '../../../../../src/kaw/viz/framework/core/options.ts';
import { type ChartRequest, createChart } from '../../../../support/charts.ts';
import { drawnTexts, inChart } from '../../../../support/chartTexts.ts';

/** Charts over the time field "t", and what their pictures show. */

export const DAY = 86_400_000;
export const NEW_YEAR = Date.UTC(2024, 0, 1);

export interface TimeRequest extends Partial<Omit<ChartRequest, 'rows'>> {
  times: (number | string)[];
  /** By measure; the one measure "a" counts from 1 unless given. */
  values?: Record<string, (number | null)[]>;
  timeAxis?: PropertyTree;
}

export function every(step: number, count: number, from = NEW_YEAR): number[] {
  return Array.from({ length: count }, (_, index) => from + index * step);
}

export function everyMonth(step: number, count: number, year = 2024): number[] {
  return Array.from({ length: count }, (_, index) => Date.UTC(year, index * step, 1));
}

/** Until the end of the test. Its clocks go forward on 10 March 2024. */
export function liveInNewYork(): void {
  const former = Localization.getTimezone();
  onTestFinished(() => Localization.setTimezone(former));
  Localization.setTimezone('America/New_York');
}

/** A line in universal time that nobody can scroll, unless the request says otherwise. */
export function timeChart({ times, values, timeAxis, properties, ...request }: TimeRequest) {
  const given = values ?? { a: times.map((_, index) => index + 1) };
  // a combination needs a second measure, which may be empty
  const measures = Object.entries<(number | null)[]>(
    request.type?.includes('combination') ? { ...given, b: given.b ?? [] } : given,
  );
  const defaults = { general: { showAsUTC: true }, interaction: { noninteractiveMode: true } };

  return createChart({
    type: 'timeseries_line',
    rows: times.map((t, row) => ({
      t,
      ...Object.fromEntries(measures.map(([id, cells]) => [id, cells[row]])),
    })),
    bindings: { timeAxis: ['t'], valueAxis: measures.map(([id]) => id), color: ['measureNames'] },
    fields: { t: { dataType: 'Date' } },
    properties: merge({}, defaults, { timeAxis }, properties),
    ...request,
  });
}

/** The texts of each label, its rows joined by "/", and the labels by "|". */
export function labelsOf(svg: Element): string {
  return Array.from(svg.querySelectorAll('.v-m-timeAxis .v-label'), (label) =>
    Array.from(label.children, ({ textContent }) => textContent).join('/'),
  ).join('|');
}

export function labelX(svg: Element, text: string): number {
  return drawnTexts(svg, '.v-m-timeAxis').find((drawn) => drawn.text === text)!.centre[0];
}

export function ticksOf(svg: Element): number[] {
  return Array.from(
    svg.querySelectorAll('.v-m-timeAxis .v-tick'),
    (tick) => inChart(tick, [Number(tick.getAttribute('x1')), 0])[0],
  );
}

/** Of columns and markers, in the order of drawing. A marker has no extent. */
export function marksOf(svg: Element) {
  return Array.from(svg.querySelectorAll('.v-datapoint'), (node) => {
    const side = (name: string) => Number(node.querySelector('rect')?.getAttribute(name) ?? 0);
    const [x, y] = inChart(node, [0, 0]);
    return { middle: x + side('width') / 2, top: y, width: side('width'), height: side('height') };
  });
}

export function plotOf(svg: Element) {
  const bound = svg.querySelector('.v-plot-bound')!;
  const [left] = inChart(bound, [0, 0]);
  return { left, right: left + Number(bound.getAttribute('width')) };
}

export function near(values: number[]): unknown[] {
  return values.map((value) => expect.closeTo(value, 0));
}
