import { onTestFinished } from 'vitest';
import ChartApplication from '../../src/kaw/viz/classic/mvc/ChartApplication.ts';
import type { LaunchOptions } from '../../src/kaw/viz/classic/mvc/ChartApplicationBase.ts';
import startEngine from '../../src/kaw/viz/classic/startEngine.ts';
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
