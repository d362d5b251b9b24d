import type { ChartRequest, ChartRequests } from '../runtime/chartRequests.ts';
import type { Chart } from './Chart.ts';
import DataPointFinder from './views/DataPointFinder.ts';

/** Answers what the controls around a chart ask of it. */
export class VizProxyHandler implements ChartRequests {
  private readonly _chart: Chart;
  private _zones: any[] = [];

  constructor(chart: Chart) {
    this._chart = chart;
  }

  response(request: ChartRequest): void {
    const operation = this[request.name] as (...given: unknown[]) => unknown;
    request.answer = operation.apply(this, request.given);
  }

  getType(): string {
    return this._chart.vizType() ?? '';
  }

  getSize(): { width: number; height: number } {
    return this._chart.size();
  }

  setSize(size: { width?: number; height?: number }): void {
    this._chart.size(size);
  }

  getDataset(): any {
    return this._chart.vizData();
  }

  /** Draws the data without asking the host for any. */
  setDataset(data: any): void {
    this._chart.vizUpdate({ data });
  }

  isFakeChart(): boolean {
    return this._chart.isFakeChart();
  }

  getTitleText(): string {
    return this._chart.vizTitle() ?? '';
  }

  setTitleText(text: string): void {
    this._chart.vizTitle(text);
  }

  getTitleMode(): string {
    return this._chart.vizTitleMode();
  }

  setTitleMode(mode: string): void {
    this._chart.vizTitleMode(mode);
  }

  getTitleZone(): any {
    return this._chart.view()?.getTitleZone() ?? [];
  }

  getProperties(): Record<string, any> | undefined {
    return this._chart.vizProperties();
  }

  setProperties(properties: Record<string, any>): void {
    this._chart.vizProperties(properties);
  }

  queryProperties(request?: Record<string, any>): any {
    return this._chart.queryProperties(request);
  }

  updateProperties(request: Record<string, any>): void {
    this._chart.view()?.updateProperties(request);
  }

  getPropertyZones(): any[] {
    return this._zones;
  }

  setPropertyZones(zones: any[]): void {
    this._zones = zones;
  }

  setAxisScale(zone?: any): void {
    this._chart.view()?.setAxisScale(zone);
  }

  getSelection(): any[] {
    return this._chart.vizSelection() ?? [];
  }

  getDataPointsPosition(contexts: any[]): any[] {
    return DataPointFinder.findDataPointsPosition(contexts, this._chart._dom ?? undefined);
  }

  on(name: string, listener: (event: any) => void): void {
    this._chart.vizOn(name, listener);
  }

  off(name: string): void {
    this._chart.vizOff(name);
  }
}
export default VizProxyHandler;
