/*
 * Draws bar-like charts from plain lists of numbers and turns the picture back into values.
 * chartOf builds the rows and the chart, and the readers take the svg it returns. Positions of
 * bars and lines are first moved into chart coordinates and then read against the labels of the
 * value axis, so a span tells what the picture shows and not what the plot computed. The readers
 * therefore need a chart with a labelled value axis, and isHorizontal must match its direction.
 */
import type BaseColumnPlot from '../../../../../../src/kaw/viz/chart/components/plots/BaseColumnPlot.ts';
import type { NodeData } from '../../../../../../src/kaw/viz/chart/components/plots/types.ts';
import DataGraphics from '../../../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import { type ChartRequest, createChart } from '../../../../../support/charts.ts';
import { drawnTexts, inChart } from '../../../../../support/chartTexts.ts';

/** Draws charts of bars, and reads the bars back from the picture as its viewer would. */

export type Values = (number | null)[];

/** The measures are the series; the categories are "c0", "c1" and so on. */
export function chartOf(
  type: string,
  measures: Record<string, Values>,
  request: Partial<ChartRequest> = {},
) {
  const valueAxis = Object.keys(measures);
  // The first measure decides how many rows there are, so all measures should be equally long.
  const rows = measures[valueAxis[0]].map((_, row) => ({
    category: `c${row}`,
    ...Object.fromEntries(valueAxis.map((id) => [id, measures[id][row]])),
  }));
  const bindings = { categoryAxis: ['category'], color: ['measureNames'], valueAxis };
  // The request is spread last, so it can replace even the type, the rows or the bindings built
  // here.
  const { chart, view, svg } = createChart({ type, rows, bindings, ...request });
  const area = () => view.getChild('main')!.module;
  const plot = () => area().getChild('plot')!.module as BaseColumnPlot;

  return { chart, svg, plot, status: view.runtime().statusManager() };
}

/** By "measure category", or "measure category part" for the segments of stacks. Along the values a mark is measured on the labels of the value axis. */
export function marksOf(svg: SVGSVGElement, isHorizontal = false) {
  const valueAt = valueReader(svg, isHorizontal);
  // Indexes into an [x, y] pair: the values of upright bars run along y, those of horizontal bars
  // along x.
  const [along, across] = isHorizontal ? [0, 1] : [1, 0];

  return Object.fromEntries(
    Array.from(svg.querySelectorAll<SVGGElement>('.v-datapoint'), (node) => {
      const { measureNames, category, part } = DataGraphics.getContext(node)!;
      const shape = node.querySelector('rect')!;
      const size = ['width', 'height'].map((side) => Number(shape.getAttribute(side)));
      const corners = [inChart(node, [0, 0]), inChart(node, [size[0], size[1]])];
      const mark = {
        node,
        data: DataGraphics.getData<NodeData>(node)!,
        fill: shape.getAttribute('fill'),
        span: corners.map((corner) => valueAt(corner[along])).sort((a, b) => a - b),
        start: corners[0][across],
        thickness: size[across],
      };
      // A missing part drops out of the name. Two marks of the same name would leave just the
      // later one in the result.
      return [[measureNames, category, part].filter(Boolean).join(' '), mark];
    }),
  );
}

export function spansOf(svg: SVGSVGElement, isHorizontal = false) {
  const marks = Object.entries(marksOf(svg, isHorizontal));
  return Object.fromEntries(marks.map(([name, { span }]) => [name, span]));
}

/** The whole values at which the lines stand. */
export function levelsOf(svg: SVGSVGElement, selector: string, isHorizontal = false): number[] {
  const valueAt = valueReader(svg, isHorizontal);

  return Array.from(svg.querySelectorAll(selector), (line) => {
    const [x, y] = inChart(line, [
      Number(line.getAttribute('x1')),
      Number(line.getAttribute('y1')),
    ]);
    return valueAt(isHorizontal ? x : y);
  });
}

export function valueLabelsOf(svg: SVGSVGElement, axis = 'valueAxis') {
  return drawnTexts(svg, `.v-m-${axis} .v-label-group`)
    .map(({ text, centre }) => ({
      value: Number.parseFloat(text),
      centre,
    }))
    .sort((a, b) => a.value - b.value);
}

export function valueReader(svg: SVGSVGElement, isHorizontal: boolean, axis?: string) {
  const labels = valueLabelsOf(svg, axis);
  // This needs three labels or more: with two, low and high would be the same label and the
  // division below would give NaN.
  const [low, high] = [labels[0], labels.at(-2)!];
  const [from, to] = [low, high].map(({ centre }) => centre[isHorizontal ? 0 : 1]);

  // Interpolates between the two labels: with 0 at pixel 300 and 40 at pixel 100, pixel 200 reads
  // as 20. Adding 0 turns a rounded -0 into 0, which toEqual tells apart.
  return (pixel: number) =>
    Math.round(low.value + ((pixel - from) / (to - from)) * (high.value - low.value)) + 0;
}
