/*
 * Fits an extension chart into the life cycle of a component. The constructor creates the chart
 * and redirects its events, `setRawData` supplies bindings, data and scales, and `render` adds
 * container, palette, size and properties before it calls the chart's own `init` and `render`.
 * Events travel the other way through `_dispatch`, which holds the life-cycle ones until a timer
 * has ended the first turn. `setBuiltInComponent` must come before `updateBuiltInComponents` and
 * `render`, or the chart is handed an empty set of wrappers.
 */
import type { ChartBinding } from '../../../framework/binding/types.ts';
import LangManager from '../../../framework/common/lang/LangManager.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import type { Listener } from '../../../framework/common/util/EventDispatch.ts';
import type { ChartDataset, ScaleDefinition } from '../../../framework/core/options.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import type { ChangeSet, Zone } from '../../../framework/core/seams.ts';
import BaseChart, { type ExtensionChartClass } from '../../../framework/extension/BaseChart.ts';
import ChartFactory from '../../../framework/extension/ChartFactory.ts';
import ExtensionConstants from '../../../framework/extension/Constants.ts';
import DataModelToCSVUtil from '../../../framework/extension/DataModelToCSVUtil.ts';
import type { PropertyDefinition } from '../../../framework/property/PropertyManager.ts';
import BaseComponent, { type ComponentOptions } from '../BaseComponent.ts';
import type { Children } from '../contracts.ts';
import BuiltInComponentWrapper from '../extension/BuiltInComponentWrapper.ts';
import type { BaseWrapper, EventSource } from '../extension/componentWrapper/BaseWrapper.ts';

export interface ExtensionPlotOptions extends ComponentOptions {
  definition: ExtensionChartClass;
}

/** What the chart's user has given, unchanged. */
export interface ExtensionData {
  data: ChartDataset;
  bindings?: readonly ChartBinding[];
  scales?: readonly ScaleDefinition[];
}

/** The chart fires them itself, when it has drawn. */
const LIFE_EVENTS = ['initialized', 'renderComplete'];

/** Holds the one instance of an extension chart, hands it what it draws from, and has it draw. */
export class ExtensionPlot
  extends BaseComponent<unknown, ExtensionPlotOptions>
  implements EventSource
{
  /** An author need not derive from the base. */
  private readonly _chart: Partial<BaseChart>;
  /**
   * Kept so that `destroy` can cancel the end of the first turn.
   */
  private readonly _timer: ReturnType<typeof setTimeout>;
  /** During the turn in which the chart is made, since its maker can listen only afterwards. */
  private _heldEvents?: [type: string, payload: unknown][] = [];
  private _wrappers: Record<string, BaseWrapper> = {};
  /** Since the last render. */
  private _changes: Partial<ChangeSet> = {};
  private _isInitialized = false;

  constructor(runtime: Runtime, options: ExtensionPlotOptions) {
    super(runtime, options);
    const { properties, events } = this.getDefintion().metadata;
    const name = this.getName();
    const chart = ChartFactory.createChart(this.getDefintion());
    // Checked before any rule is bound or property added, so a definition that yields no chart
    // leaves neither behind.
    if (!chart) {
      throw new Error(LangManager.get('IDS_WRONG_EXTENSIONVERSION'));
    }

    runtime.semanticManager().bindDataPointProperty(`${name}.dataPointStyle`);
    this._chart = chart;
    this._properties.origin.add(properties, true);
    // Metadata whose events are not an array adds none; the life-cycle events are exposed in
    // either case.
    this._exposeMoreEvents(...(Array.isArray(events) ? events : []), ...LIFE_EVENTS);
    this._chart.dispatchEvent = (type, payload) => this._dispatch(type, payload);
    this._buildTooltip();
    this._timer = setTimeout(() => this._endFirstTurn());
  }

  getDefintion(): ExtensionChartClass {
    return this._options.definition;
  }

  setBuiltInComponent(children: Children): void {
    this._wrappers = this._buildModuleWrapper(children);
  }

  /** Comes before the layout, so what the chart tells its title and legend here shows at once. */
  updateBuiltInComponents(): void {
    this._chart.updateBuiltInComponents?.(this._wrappers);
  }

  changes(changes: Partial<ChangeSet>): void {
    // Replaces the earlier set instead of merging into it, and `render` passes it to the chart as
    // it is.
    this._changes = changes;
  }

  setRawData({ data, bindings, scales }: ExtensionData): void {
    const isCSV = this.getDefintion().metadata.dataType === ExtensionConstants.CSVDATAMODEL;
    const semantics = this._runtime.semanticManager();

    // The bindings go first, so the chart has them by the time its data accessor runs.
    this._handOver('bindings', bindings);
    this._handOver('data', isCSV ? DataModelToCSVUtil(data, bindings) : data);
    this._handOver('scales', scales);
    this._chart.getSemanticColor = (point) => semantics.analyzeDataPoint('color', point)?.color;
  }

  override render(selection: Selection): void {
    const chart = this._chart;
    const ownPalette = this._properties.get<string[] | null>('colorPalette');
    // An empty palette counts as none. The copy keeps a chart that alters its palette from
    // altering the property or the shared constant. It stays fixed until the next render, whereas
    // `size` is asked anew at each call.
    const palette = [...(ownPalette?.length ? ownPalette : Constants.COLOR.KAWColorSingleAxis)];

    super.render(selection);
    chart.container = () => selection.node;
    chart.colorPalette = () => palette;
    chart.size = () => this.getSize();
    // Handed over at each render, so the chart sees the current settings even when its data have
    // not been set again.
    this._handOver('properties', this._properties.origin.get());

    // Within the first turn this is left to `_endFirstTurn`; afterwards each render registers the
    // selection again.
    if (!this._heldEvents) {
      this._addSelectionStatus();
    }
    if (!this._isInitialized) {
      // Set before the call, so that a render started from within `init` does not run `init` a
      // second time.
      this._isInitialized = true;
      chart.init?.();
    }
    chart.render?.(this._wrappers, this._changes);
  }

  propertyZone(): Zone[] {
    return this._chart.propertyZone?.() ?? [];
  }

  feedingZone(): Zone[] {
    return this._chart.feedingZone?.() ?? [];
  }

  addEventListener(...given: [string, Listener, unknown?, unknown?]): void {
    // The arguments travel as one array, in the order given, as the payload of a single event.
    this._runtime.eventDispatcher()?.fire('addEventListener', given);
  }

  removeEventListener(...given: [string, Listener, unknown?]): void {
    this._runtime.eventDispatcher()?.fire('removeEventListener', given);
  }

  override destroy(): void {
    // Without this, a chart destroyed within its first turn would still have its held events fired
    // and its selection registered.
    clearTimeout(this._timer);
    this._chart.destroy?.();
    this._wrappers = {};
    super.destroy();
  }

  /** By the names under which the chart has asked for the components. */
  _buildModuleWrapper(children: Children): Record<string, BaseWrapper> {
    // A module for which no wrapper is made contributes an empty array, which `flatMap` drops.
    // Should two wrappers have the same name, the later one stays.
    const wrappers = [...children.values()].flatMap(
      ({ module }) => BuiltInComponentWrapper.createWrapper(module, this) ?? [],
    );
    return Object.fromEntries(wrappers.map((wrapper) => [wrapper.name, wrapper]));
  }

  _buildTooltip(): void {
    const bus = this._runtime.eventDispatcher();

    this._chart.showTooltip = (payload) => bus.fire('showTooltip', payload);
    this._chart.hideTooltip = (payload) => bus.fire('hideTooltip', payload);
  }

  /** Through the chart's accessor; a chart without one gets that of the base. */
  private _handOver(name: 'data' | 'bindings' | 'scales' | 'properties', value: unknown): void {
    // biome-ignore lint/suspicious/noExplicitAny: each operation takes something else
    const chart: Partial<Record<typeof name, (value: any) => unknown>> = this._chart;

    // Fills in only an accessor that is null or undefined. The borrowed function is stored on the
    // chart itself, so it runs with that chart as `this`.
    chart[name] ??= BaseChart.prototype[name];
    chart[name]?.(value);
  }

  private _dispatch(type: string, payload: unknown): void {
    // Other events fired during the first turn go out at once, and so may arrive before life-cycle
    // events that were fired earlier.
    if (this._heldEvents && LIFE_EVENTS.includes(type)) {
      this._heldEvents.push([type, payload]);
    } else {
      this._eventDispatch.fire(type, payload);
    }
  }

  private _endFirstTurn(): void {
    const held = this._heldEvents ?? [];

    // Must be cleared before the loop. While the list exists, `_dispatch` appends life-cycle
    // events to it, and the loop over that same array would never end.
    this._heldEvents = undefined;
    this._addSelectionStatus();
    for (const [type, payload] of held) {
      this._dispatch(type, payload);
    }
  }

  /** Every behaviour that is loaded declares a selection of its own, which this one replaces. */
  private _addSelectionStatus(): void {
    this._runtime.statusManager().add('interaction.selectedDataPoints', {
      serializable: false,
      get: () => this._chart.getSelection?.(),
      set: (request: { items: unknown[]; success?: boolean }) => {
        // The outcome is reported on the request object. A chart without `setSelection`, or one
        // that answers nothing, counts as a failure.
        request.success = this._chart.setSelection?.(request.items) ?? false;
      },
    } satisfies PropertyDefinition);
  }
}

export default ExtensionPlot;
