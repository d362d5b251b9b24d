import { textsOf } from '../../../../../support/charts.ts';
import { inChart } from '../../../../../support/chartTexts.ts';

/** The cells of a heat map or the leaves of a tree map, in the chart's coordinates. */
export function cellsOf(svg: Element) {
  return Array.from(svg.querySelectorAll('.v-datapoint'), (node) => {
    const rect = node.querySelector('rect')!;
    const [x, y] = inChart(rect, [0, 0]);
    const [width, height] = ['width', 'height'].map((side) => Number(rect.getAttribute(side)));

    return {
      x,
      y,
      width,
      height,
      fill: rect.getAttribute('fill'),
      name: textsOf(node, '')[0]?.trim(),
    };
  });
}
