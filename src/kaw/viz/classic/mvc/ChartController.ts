/*
 * Sets up one chart component and passes an application's calls on to it. `initUIComponent` comes
 * first: it picks the chart type's config, builds the component, attaches the listeners and draws.
 * Later changes to properties, data or styles only alter what the component holds, so `render` has
 * to follow before they show. Once `rootUIComponent` is null, writes do nothing and reads answer
 * undefined or an empty result.
 */
import type { ExportOptions, PropertyTree } from '../../framework/core/options.ts';
import SvgText from '../../framework/export/SvgText.ts';
import VizManifests from '../api/manifest/Viz.ts';
import type { PropertyZone } from '../modules/util/propertyZone.ts';
import NodeSelection from '../svg/NodeSelection.ts';
import FeedingZoneUtil from '../util/FeedingZoneUtil.ts';
import type { FeedingZone } from '../util/feedingZones/types.ts';
import type { ChartListener } from './ChartApplicationBase.ts';
import ChartComponent from './ChartComponent.ts';
import UIController from './UIController.ts';

export interface ChartControllerStart {
  vizType: string;
  /** The data in the form that the chart's modules read. */
  dataset: unknown;
  option: PropertyTree;
  css: string;
  events?: Record<string, ChartListener> | null;
  rawData: unknown;
}

/** Drives the component of a chart for its application. */
export class ChartController extends UIController {
  static override readonly RootComponentClass = ChartComponent;

  /**
   * `declare` narrows the type without creating a field, which could overwrite what the base class
   * has stored.
   */
  declare rootUIComponent: ChartComponent | null;
  _vizType = '';

  initUIComponent({ vizType, dataset, option, css, events, rawData }: ChartControllerStart): void {
    const component = this.rootUIComponent!;
    const [config] = VizManifests.get(vizType);

    this._vizType = vizType;
    component.initialize({ config, dataset, properties: option, css, rawData });
    // Listeners go on after `initialize`, since `attachEvent` searches modules that exist only
    // then, and before `render`, so that they hear of the first drawing.
    for (const [name, listener] of Object.entries(events ?? {})) {
      // A bare function has no scope; in an object, `fn` wins over `callback`.
      const { fn, callback, scope } = typeof listener === 'function' ? { fn: listener } : listener;
      component.attachEvent(name, (fn ?? callback)!, scope);
    }
    component.render();
  }

  render(): void {
    this.rootUIComponent?.render();
  }

  updateProperties(properties: PropertyTree): void {
    this.rootUIComponent?.properties(properties);
  }

  getProperties(): PropertyTree | undefined {
    return this.rootUIComponent?.properties();
  }

  /**
   * The argument is always passed, so even undefined counts as a write and replaces the data.
   */
  setDataset(adapter: unknown): void {
    this.rootUIComponent?.data(adapter);
  }

  /** Modules find the whole dataset in their context. */
  updateRawData(dataset: unknown): void {
    this.rootUIComponent?.rawData(dataset);
  }

  css(...given: Parameters<ChartComponent['css']>): string | undefined {
    return this.rootUIComponent?.css(...given);
  }

  cssProperty(...given: Parameters<ChartComponent['cssProperty']>): string | undefined {
    return this.rootUIComponent?.cssProperty(...given);
  }

  getSelectedObjects(options?: unknown): unknown {
    return this.rootUIComponent?.getSelectedObjects(options);
  }

  setSelectedObjects(selection: unknown, options?: unknown): unknown {
    return this.rootUIComponent?.setSelectedObjects(selection, options);
  }

  /**
   * Spreading keeps the argument count, by which the component tells a read from a write. A write
   * answers the component, not this controller.
   */
  selectedPropertyZone(...given: unknown[]): unknown {
    return this.rootUIComponent?.selectedPropertyZone(...given);
  }

  getSupportedEvents(): unknown[] | undefined {
    return this.rootUIComponent?.getSupportedEvents();
  }

  /** Where fields can be dropped on the drawn chart. */
  getAllFeedingZone(): FeedingZone[] {
    const container = this.rootUIComponent?.container;
    const findZones = FeedingZoneUtil.getFeedingZoneFunction(this._vizType);

    return container ? findZones(this._vizType, NodeSelection.of(container)) : [];
  }

  exportToSVGString(options?: ExportOptions): string {
    return this.rootUIComponent?.exportToSVGString(options) ?? SvgText.EMPTY;
  }

  /**
   * Checks only for an svg element; `exportToSVGString` still answers `SvgText.EMPTY` until the
   * component has marked itself initialized, which a timer does after drawing.
   */
  supportExportToSVG(): boolean {
    return Boolean(this.rootUIComponent?.container.querySelector('svg'));
  }

  /** Where the parts of the chart are on the screen, as their modules tell. */
  getPropertyZone(): PropertyZone[] {
    const modules = this.rootUIComponent?.modules() ?? {};
    // Modules without the method, or with no answer, add nothing to the flat list.
    return Object.values(modules).flatMap((module) => module.getPropertyZone?.() ?? []);
  }
}

export default ChartController;
