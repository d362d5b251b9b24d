/*
 * Builds a chart view from a flow. FlowView.for pairs the flow's own elements with adapter classes
 * and returns a view class bound to them; its constructor then makes one adapter per element.
 * Elements beside the centre become children in holders, and the centre one becomes the plot
 * container. Raw data goes to the adapters first and then through the view, while adapter events
 * travel outwards through the view's customer dispatch.
 */
import Constants from '../../../framework/common/util/Constants.ts';
import EventDispatch from '../../../framework/common/util/EventDispatch.ts';
import ChartPropertyRegistry from '../../../framework/core/ChartPropertyRegistry.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import type { FlowViewClass } from '../../../framework/core/seams.ts';
import type { FlowData } from '../../../framework/flow/ElementAdapter.ts';
import ElementAdapter from '../../../framework/flow/ElementAdapter.ts';
import type { Flow, PlacedElement } from '../../../framework/flow/Flow.ts';
import BaseComponent from '../../components/BaseComponent.ts';
import ChartProperties from '../../metadata/ChartProperties.ts';
import type { RawData } from '../ChartData.ts';
import type { ChartViewOptions } from '../ChartView.ts';
import ChartView from '../ChartView.ts';
import ElementHolder from './ElementHolder.ts';

interface Part {
  placed: PlacedElement;
  Adapter: typeof ElementAdapter;
}

/** The root of a flow's chart: the engine's title and legend around the elements that draw themselves. */
export class FlowView extends ChartView {
  private readonly _target: string;
  private readonly _adapters: ElementAdapter[] = [];
  private _centre?: { adapter: ElementAdapter; name: string };

  constructor(runtime: Runtime, options: ChartViewOptions, flow: Flow, parts: readonly Part[]) {
    super(runtime, options);
    this._target = flow.type.includes('DIV') ? 'DIV' : 'SVG';
    // Has to exist before the parts are added, because _addElement registers event types on it.
    this._customerDispatch = new EventDispatch();

    for (const { element, place } of flow.elements) {
      // Built-in elements get no adapter; their place only becomes a default property. A title
      // placed 'left' sets 'title.layout.position' to 'left', while 'center' sets nothing.
      if (element.builtIn && place !== 'center') {
        const child = element.builtIn === 'title' ? 'title' : Constants.LEGEND_GROUP.KEY;
        this._properties.setDefault(`${child}.layout.position`, place);
      }
    }
    for (const part of parts) {
      this._addElement(part);
    }
  }

  /** The view of the flow as it is now; it carries the flow's id. */
  static for(flow: Flow): FlowViewClass {
    // The parts are settled once per call and shared by the instances of the returned class. The
    // flow's type and the places of its built-in elements are read again whenever an instance is
    // made.
    const parts = flow.elements
      .filter(({ element }) => !element.builtIn && element.elementDefinition.implementation)
      .map((placed) => ({ placed, Adapter: ElementAdapter.for(placed.element.elementDefinition) }));

    // The subclass hides flow and parts, so that it can be constructed with runtime and options
    // alone. The flow needs its id by now, as the static field copies it.
    return class extends FlowView {
      static readonly id = flow.id!;

      constructor(runtime: Runtime, options: ChartViewOptions) {
        super(runtime, options, flow, parts);
      }
    };
  }

  override renderTo(): string {
    return this._target;
  }

  override setRawData(rawData: RawData & FlowData): void {
    // Adapters share one raw data object, and hold it before the view handles the change below.
    for (const adapter of this._adapters) {
      adapter._originalData = rawData;
    }
    if (rawData.scales) {
      super.setRawData(rawData);
    } else {
      // without a data model there are no items, and a legend stays empty
      this._data = { rawData };
      this._dataChanged();
    }
  }

  override destroy(): void {
    // Adapters are not children of the view, only their holders are, so the view ends them and
    // their dispatches itself.
    for (const adapter of this._adapters) {
      adapter.destroy?.();
      adapter.dispatch()?.destroy();
    }
    super.destroy();
  }

  override _addDefaultProperties(): void {
    const { properties, metadata } = ChartPropertyRegistry.get(this._options.chartType);

    this._properties.add(ChartProperties.getFrameProperties());
    this._properties.add('title.visible', { defaultValue: !!metadata.extendTitle });
    this._properties.add('plotArea.colorPalette', Constants.COLOR.KAWColorSingleAxis);
    this._properties.add(properties);
  }

  override _createLegendHolder() {
    const { extendLegend } = ChartPropertyRegistry.get(this._options.chartType).metadata;
    return extendLegend ? super._createLegendHolder() : null;
  }

  _getDataItems(): string[] {
    // The feeds follow the order in which the elements were added; an id used by two elements
    // appears twice.
    return this._adapters.flatMap((adapter) => adapter.feeds().map(({ id }) => id));
  }

  _createPlotContainer(): { key: 'plot'; module: BaseComponent } {
    const centre = this._centre;
    // A flow without a centre element still needs a plot module, so an empty component takes the
    // place.
    const module = centre
      ? new ElementHolder(centre.adapter, centre.name, this._target)
      : new BaseComponent(this._runtime);
    return { key: 'plot', module };
  }

  /** The element's events reach the chart's listeners through the view, which outlives its holders. */
  private _addElement({ placed, Adapter }: Part): void {
    const adapter = new Adapter(this._runtime, placed);
    const name = placed.propertyCategory;
    const outside = this._customerDispatch!;

    for (const type of ElementAdapter.eventsOf(placed.element.elementDefinition)) {
      // The type must be known to the outer dispatch before it is fired there. An adapter's
      // 'select', heard as 'select.chartview', would leave as plain 'select' with its arguments
      // unchanged.
      outside.addEventTypes(type);
      adapter.dispatch()?.on(`${type}.chartview`, (...args) => outside.fire(type, ...args));
    }

    this._adapters.push(adapter);
    // The centre element is only remembered here, since _createPlotContainer makes its holder. A
    // further centre element would replace it.
    if (placed.place === 'center') {
      this._centre = { adapter, name };
    } else {
      this.setChild(name, new ElementHolder(adapter, name, this._target), { priority: 2 });
    }
  }
}

export default FlowView;
