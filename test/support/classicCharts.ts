import { onTestFinished } from 'vitest';
import ChartApplication from '../../src/kaw/viz/classic/mvc/ChartApplication.ts';
import type { LaunchOptions } from '../../src/kaw/viz/classic/mvc/ChartApplicationBase.ts';
import startEngine from '../../src/kaw/viz/classic/startEngine.ts';
import SVG from '../../src/kaw/viz/framework/common/util/SVG.ts';
import installTextMeasuring from '../../src/kaw/viz/host/installTextMeasuring.ts';

/** Draws classic charts in the document, with the host's text measuring. */

export interface ClassicRequest extends Partial<Omit<LaunchOptions, 'data' | 'size'>> {
  /** Without "viz/". */
  type: string;
  /** A public dataset, such as `crosstable` of classicData makes. */
  dataset?: { _crosstableDataset: unknown };
  /** 600 × 400 unless given. */
  size?: [width: number, height: number];
}

/** A chart that ends with the test. */
export function createClassicChart(request: ClassicRequest) {
  const { type, dataset, size: [width, height] = [600, 400], ...options } = request;
  const holder = document.body.appendChild(document.createElement('div'));

  startEngine();
  installTextMeasuring();
  const chart = new ChartApplication({
    holder,
    launchOptions: {
      ...options,
      vizType: `viz/${type}`,
      data: { rawData: dataset?._crosstableDataset },
      size: { width, height, auto: false },
    },
  });
  onTestFinished(() => {
    chart.destroy();
    holder.remove();
  });
  return { chart, holder, svg: holder.querySelector<SVGSVGElement>('svg.v-m-root')! };
}

/** Where an element is in the chart, by its own place and those of all around it. */
export function placeOf(element: Element): { x: number; y: number } {
  const place = { x: Number(element.getAttribute('x')), y: Number(element.getAttribute('y')) };

  for (let node: Element | null = element; node?.parentElement; node = node.parentElement) {
    const { x, y } = SVG.translationOf(node);
    place.x += x;
    place.y += y;
  }
  return place;
}

/** From a value to its place along the axis, as the outermost labels have it. */
export function scaleOf(svg: Element, axis: string) {
  const labels = [...svg.querySelectorAll(`.v-m-${axis} .v-label`)].map((label) => {
    const text = label.tagName === 'text' ? label : label.querySelector('text')!;
    return { value: Number(text.textContent), x: placeOf(text).x };
  });
  const [first, last] = [labels[0], labels.at(-1)!];
  return (value: number) =>
    first.x + ((value - first.value) / (last.value - first.value)) * (last.x - first.x);
}

/** From where to where each lying bar runs. */
export function barsOf(svg: Element) {
  return [...svg.querySelectorAll('.v-m-plot .v-datapoint')].map((bar) => {
    const { x } = placeOf(bar);
    return [x, x + Number(bar.getAttribute('width'))];
  });
}
