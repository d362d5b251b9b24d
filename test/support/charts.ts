import { onTestFinished } from 'vitest';
import type VizInstance from '../../src/kaw/viz/api/core/VizInstance.ts';
import core from '../../src/kaw/viz/api/core.ts';
import { FlatTableDataset } from '../../src/kaw/viz/api/data/FlatTableDataset.ts';
import Viz from '../../src/kaw/viz/api/metadata/Viz.ts';
import type ChartView from '../../src/kaw/viz/chart/views/ChartView.ts';
import type {
  Cell,
  FieldDefinition,
  PaginationOptions,
} from '../../src/kaw/viz/framework/chartmodel/datasetTypes.ts';
import type { ChartOptions } from '../../src/kaw/viz/framework/core/options.ts';
import installTextMeasuring from '../../src/kaw/viz/host/installTextMeasuring.ts';
import startEngine from '../../src/kaw/viz/startEngine.ts';

/** Draws charts through the engine's public interface, with the host's text measuring. */

export interface ChartData {
  /** Without "info/". */
  type: string;
  /** Cells by field id; a missing one is null. */
  rows: Record<string, Cell>[];
  /** Field ids by feed. "measureNames" stands for the names of the measures. */
  bindings: Record<string, string[]>;
  /** What a field is besides its id and the kind that its feed asks for. */
  fields?: Record<string, Partial<FieldDefinition>>;
  pagination?: PaginationOptions;
}

export interface ChartRequest
  extends ChartData,
    Pick<ChartOptions, 'properties' | 'scales' | 'template' | 'events' | 'customizations'> {
  /** 800 × 500 unless given. */
  size?: [width: number, height: number];
}

/** The chart's "svg" element. */
export function drawChart(request: ChartRequest): SVGSVGElement {
  return createChart(request).svg;
}

/** A chart in the document, which ends with the test. */
export function createChart(request: ChartRequest) {
  const { type, rows, bindings, fields, pagination, size = [800, 500], ...options } = request;
  const container = document.body.appendChild(document.createElement('div'));

  container.style.cssText = `width:${size[0]}px;height:${size[1]}px`;
  startEngine();
  installTextMeasuring();
  const chart: VizInstance = core.createViz({
    ...options,
    ...dataOf(request),
    type: `info/${type}`,
    container,
    size: { width: size[0], height: size[1], auto: false },
    disableIntervalSizeCheck: true,
  });
  onTestFinished(() => {
    chart.destroy();
    container.remove();
  });

  const view = chart.app._chartView as ChartView;
  return { chart, view, svg: container.querySelector<SVGSVGElement>('svg.v-m-root')! };
}

/** The dataset and the bindings, as `createViz` and `update` take them. */
export function dataOf({ type, rows, bindings, fields, pagination }: ChartData) {
  const feeds = Viz.get(`info/${type}`)?.bindings ?? [];
  const measureFeeds = Object.keys(bindings).filter(
    (feed) => feeds.find(({ id }) => id === feed)?.type === 'Measure',
  );
  const measures = measureFeeds.flatMap((feed) => bindings[feed]);
  const ids = [...new Set(Object.values(bindings).flat())].filter((id) => id !== 'measureNames');
  const definitions = ids.map(
    (id): FieldDefinition => ({
      id,
      name: id,
      semanticType: measures.includes(id) ? 'Measure' : 'Dimension',
      ...fields?.[id],
    }),
  );

  return {
    data: new FlatTableDataset({
      metadata: { fields: definitions, options: { pagination } },
      data: rows.map((row) => ids.map((id) => row[id] ?? null)),
    }),
    bindings: Object.entries(bindings).map(([feed, source]) => ({
      feed,
      source: source.map((id) => (id === 'measureNames' ? { measureNames: measureFeeds } : id)),
    })),
  };
}

/** The picture as a document of its own, for `tools/svgToPng.ts`. */
export function pictureOf(
  svg: SVGSVGElement,
  [width, height]: [number, number] = [800, 500],
): string {
  const copy = svg.cloneNode(true) as SVGSVGElement;

  copy.removeAttribute('style');
  copy.setAttribute('width', String(width));
  copy.setAttribute('height', String(height));
  return new XMLSerializer().serializeToString(copy);
}

/** The texts under the elements that the selector finds, without their tooltips. */
export function textsOf(root: Element, selector: string): string[] {
  return Array.from(root.querySelectorAll(`${selector} text`), (text) => {
    const copy = text.cloneNode(true) as Element;
    for (const tooltip of copy.querySelectorAll('title')) {
      tooltip.remove();
    }
    return copy.textContent ?? '';
  });
}
