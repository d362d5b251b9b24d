import type { Size } from '../../../ui/dom/Geometry.ts';
import XMLHelper from '../../../ui/util/XMLHelper.ts';
import config from '../config.ts';
import CanvasPicture from './CanvasPicture.ts';
import type { AdapterOrRaw } from './ChartComponent.ts';

/** By type, how many data points charts draw. */
interface Limits {
  max_svg?: number;
  max_canvas?: number;
}

/** Decides when a chart has so many data points that a picture takes the place of the live one. */
export class ChartPicture {
  private readonly _container: HTMLElement;
  private readonly _limits: Limits;
  private _picture: CanvasPicture | null = null;

  constructor(container: HTMLElement, chartType: string) {
    this._container = container;
    this._limits = config.get<Limits>(chartType) ?? {};
  }

  isFor(data: AdapterOrRaw): boolean {
    const { max_canvas = Number.POSITIVE_INFINITY, max_svg = max_canvas } = this._limits;
    const count = data?.dataPointCount?.();
    return config.enableCanvg() && count !== undefined && count >= max_svg;
  }

  /** Whether the chart has been given only a part of its data. */
  isCut(data: AdapterOrRaw): boolean {
    return data!.dataPointCount!() > (this._limits.max_canvas ?? Number.POSITIVE_INFINITY);
  }

  /** The live chart is hidden when the picture is there; where none can be drawn, it stays. */
  draw(chart: Element, styles: string, size: Size): void {
    this._picture ??= new CanvasPicture(this._container);
    this._picture.draw(pictureOf(chart, styles), size, () => {
      chart.setAttribute('visibility', 'hidden');
    });
  }

  clear(): void {
    this._picture?.clear();
  }
}

/** What is shown only when the pointer rests on it is left out. */
function pictureOf(chart: Element, styles: string): string {
  const copy = chart.cloneNode(true) as Element;
  const sheet = document.createElementNS(copy.namespaceURI, 'style');

  sheet.textContent = styles;
  copy.prepend(sheet);
  copy.removeAttribute('visibility');
  for (const title of copy.querySelectorAll('title')) {
    title.remove();
  }
  return XMLHelper.serialize(copy);
}

export default ChartPicture;
