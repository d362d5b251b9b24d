import type { FieldMetadata } from '../../framework/chartmodel/types.ts';
import type Selection from '../../framework/common/svg/Selection.ts';
import Constants from '../../framework/common/util/Constants.ts';
import PositionUtil from '../../framework/common/util/PositionUtil.ts';
import type Runtime from '../../framework/core/Runtime.ts';
import type { View, ViewOptions } from '../../framework/core/seams.ts';
import type PropertyManager from '../../framework/property/PropertyManager.ts';
import AxisText from '../components/axis/renderer/AxisText.ts';
import type TimeAxisBody from '../components/axis/sub/TimeAxisBody.ts';
import type TimeAxis from '../components/axis/TimeAxis.ts';
import type BaseComponent from '../components/BaseComponent.ts';
import type { ComponentOptions } from '../components/BaseComponent.ts';
import Background from '../components/background/Background.ts';
import UIContainer, { type Paddings } from '../components/container/UIContainer.ts';
import type XYContainer from '../components/container/XYContainer.ts';
import type {
  DisplayStyleRules,
  Docked,
  Edge,
  LayoutResult,
  LegendHolder,
  RenderOptions,
  Size,
} from '../components/contracts.ts';
import ColorLegend from '../components/legend/ColorLegend.ts';
import LegendGroup from '../components/legend/LegendGroup.ts';
import type BasePlot from '../components/plots/BasePlot.ts';
import Title from '../components/title/Title.ts';
import type { TextStyle } from '../components/util/StyleUtils.ts';
import DockLayout from '../layout/DockLayout.ts';
import metrics from '../layout/metrics.ts';
import ChartProperties from '../metadata/ChartProperties.ts';
import type { ChartData, RawData } from './ChartData.ts';
import LifeEvents from './LifeEvents.ts';
import ViewLayout from './ViewLayout.ts';
import ViewPagination from './ViewPagination.ts';

declare module '../../framework/interaction/ChartModules.ts' {
  interface ChartModules {
    main: XYContainer;
    'main.plot': BasePlot;
    'main.timeAxis': TimeAxis;
    'main.timeAxis.axisBody': TimeAxisBody;
    plot: BasePlot;
    legendGroup: LegendGroup;
    'legendGroup.legend': ColorLegend;
  }
}

export interface ChartViewOptions extends ViewOptions, ComponentOptions {}

/** One legend of a chart type. */
export interface LegendDefinition {
  /** Its name in the legend group, and the path of its properties. */
  key: string;
  create(runtime: Runtime, name: string): BaseComponent;
}

const { TITLE, LEGEND_GROUP } = metrics;

/**
 * The root of one chart: its background, its title, its legends and the plot container, which is made
 * anew for all new data. A chart type's view says which data, which container and which legends; the
 * constructor asks for the legends before a subclass's fields exist.
 */
export abstract class ChartView
  extends UIContainer<ChartData, ChartViewOptions, DockLayout>
  implements View
{
  readonly _chartType = this._options.chartType;
  readonly _renderType = this._options.renderType;
  /** Whether "initialized" has been fired. */
  _initialized = false;
  _rawData: RawData | null = null;
  _plotArea: BaseComponent | null = null;
  /** The plot container redraws itself as it is scrolled, and tells when it has. */
  _supportLazyRender = false;
  private readonly _background: Background;
  private readonly _arrangement = new ViewLayout(this);
  private readonly _pagination = new ViewPagination(this);
  private _rootContainer: Selection | null = null;

  constructor(runtime: Runtime, options: ChartViewOptions) {
    super(runtime, options);
    this._properties.inherit(ChartProperties.getModel(options.chartType));
    runtime.graphicModel().registerExposedModule('chartRoot');
    runtime.graphicModel().registerExposedModule('background');
    this._exposeMoreEvents(
      'ready',
      'renderComplete',
      'reRenderComplete',
      'initialized',
      'plotScroll',
    );
    // the plot container announces it on the chart's bus, and the chart's user listens here
    runtime
      .eventDispatcher()
      .on('plotScroll.chartview', (offset) => this._eventDispatch.fire('plotScroll', offset));
    runtime.statusManager().add({ ChartPaddingInfo: {}, sizeChanged: {}, pagination: {} });

    this.setLayoutAlgorithm(new DockLayout(this));
    this._background = new Background(runtime, { name: 'general.background' });
    this._createTitle();
    this._createLegendGroup();
  }

  /** The names of the data model's items that the chart shows. */
  abstract _getDataItems(): readonly string[];

  /** A new plot area with axes, or a plot alone. */
  abstract _createPlotContainer(): { key: 'main' | 'plot'; module: BaseComponent };

  setRawData(rawData: RawData): void {
    this._rawData = rawData;
    this._updateData();
  }

  /** The value scales depend on the size, so the plot container hears of it first. */
  override setSize(size: Partial<Size>): this {
    const { width, height } = this._size;

    super.setSize(size);
    if (width !== this._size.width || height !== this._size.height) {
      this._plotArea?.setRoughSize(this._size);
    }
    return this;
  }

  /** Lays the chart out, draws it and fires its life events. Without a size it does nothing. */
  override render(root: Selection, reasons?: RenderOptions): void {
    if (!(this._size.width > 0 && this._size.height > 0)) {
      return;
    }
    const rules = this._runtime.semanticManager().getDisplayStyle<DisplayStyleRules>();
    const options = {
      ...reasons,
      ...this._pagination.layoutOptions(reasons),
      _semanticDisplayStyleRules: rules,
    };

    super.render(root);
    this._prepareRootContainer(root);
    this._renderBackground(root, rules);
    this._initRenderBase(root);
    this.clearSize(true);
    this.layout(options);
    this._renderChildren(rules);
    this._pagination.render(root, options);
    this._runtime.statusManager().set('sizeChanged', options.isSizeChanged);
    this._dispatchInitialized();
  }

  /** After a change of the locale, the texts that were built from the data are built again. */
  statusChanged(): void {
    if (this._data) {
      this._dataChanged();
    }
  }

  /** The fields of each bound data item. */
  getBindingMetaData(): Record<string, FieldMetadata[]> {
    return Object.fromEntries(
      this._getDataItems().flatMap((name) => {
        const fields = (this._data?.[name] as { metaData?: FieldMetadata[] } | undefined)?.metaData;
        return fields ? [[name, fields]] : [];
      }),
    );
  }

  /** Where a legend whose position is "auto" leaves the most room to the plot. */
  _automaticLegendEdge(): Edge {
    return this.width() < metrics.LEGEND_GROUP.AUTO_THRESHOLD ? 'bottom' : 'right';
  }

  /** Keeps the topmost label of an upright value axis inside the chart. The padding never shrinks. */
  changePaddingTop(properties: PropertyManager, paddings: Paddings): void {
    const style = properties.get<TextStyle | undefined>('valueAxis.label.style') ?? {};
    const needed = AxisText.measure('', style).height / 2;

    if ((paddings.propertyPaddingTopInPX ?? paddings.propertyPaddingInPX ?? needed) < needed) {
      paddings.propertyPaddingTopInPX = needed;
    }
  }

  /** Removes what the view, its title and its legends have drawn. */
  clear(): void {
    this._rootContainer?.attr('tabIndex', null);
    this._background.clear();
    this.getChild<Docked>('title')?.module.clear();
    this.getChild<Docked>(Constants.LEGEND_GROUP.KEY)?.module.clear();
  }

  override destroy(): void {
    super.destroy();
    this._background.getParent()?.remove();
    this._background.destroy();
    this._pagination.destroy();

    this._rawData?.dataModel.destroy?.();
    const scales = this._rawData?.scales ?? {};
    for (const feed of Object.keys(scales)) {
      scales[feed]?.destroy?.();
      scales[feed] = null;
    }
    this._runtime.semanticManager()?.destroy();
    this._rawData = this._plotArea = this._rootContainer = null;
  }

  /** The application calls this itself for a chart that it cannot draw. */
  _dispatchInitialized(): void {
    LifeEvents.fire(this);
  }

  _getLegendDefinitions(): LegendDefinition[] {
    return [{ key: 'legend', create: (runtime, name) => new ColorLegend(runtime, { name }) }];
  }

  _createLegendHolder(): LegendHolder | null {
    return new LegendGroup(this._runtime, { name: Constants.LEGEND_GROUP.KEY });
  }

  _updateData(): void {
    const rawData = this._rawData!;
    const { dataModel, scales = {} } = rawData;
    const data: ChartData = {
      rawData,
      _dataPoints: dataModel._dataPoints,
      _seriesType: dataModel._seriesType,
    };

    for (const name of [...this._getDataItems(), 'context']) {
      const accessor: unknown = Reflect.get(dataModel, name);
      const item = typeof accessor === 'function' && accessor.call(dataModel);
      if (item) {
        data[name] = Object.hasOwn(scales, name)
          ? Object.assign(item, { scale: scales[name] })
          : item;
      }
    }
    this._runtime.statusManager().set('pagination', dataModel.getPaginationOptions());
    this._data = data;
    this._extendData(data);
    this._dataChanged();
  }

  /** Adds items that the data model does not offer. */
  _extendData(_data: ChartData): void {}

  _dataChanged(): void {
    this._resetPlotContainer();

    const { key, module } = this._createPlotContainer();
    this._plotArea = module.setRoughSize(this._size);
    this.setChild(key, module, { priority: 3 });
    if (this._supportLazyRender && module.getDispatch().has('reRenderComplete')) {
      module.getDispatch().on('reRenderComplete.chartview', () => {
        this._runtime.fireInteractionEvent('reRenderComplete');
        this._eventDispatch.fire('reRenderComplete');
      });
    }

    for (const child of this._children.values()) {
      child.module.setData(this._data);
    }
  }

  override _configLayout(): undefined {
    this._arrangement.configure();
  }

  override _postLayout(result: LayoutResult, options: RenderOptions): void {
    this._arrangement.complete(result, options);
    PositionUtil.positionElements(result, Object.fromEntries(this._selections));
  }

  _createTitle(): void {
    const spacing = {
      spacingWithMainToRough: TITLE.SPACING_WITH_MAIN_TO_ROUGH,
      spacingMaxInPX: TITLE.SPACING_MAX_IN_PX,
      fixedInPX: TITLE.FIX_SPACING_MAX_IN_PX,
    };
    this.setChild('title', new Title(this._runtime, { name: 'title' }), { priority: 1, spacing });
  }

  private _createLegendGroup(): void {
    const group = this._createLegendHolder();
    const spacing = {
      spacingWithMainToRough: LEGEND_GROUP.SPACING_WITH_MAIN_TO_ROUGH,
      spacingMaxInPX: LEGEND_GROUP.SPACING_MAX_IN_PX,
    };

    if (group) {
      for (const { key, create } of this._getLegendDefinitions()) {
        group.setChild(key, create(this._runtime, key));
      }
      this.setChild(Constants.LEGEND_GROUP.KEY, group, { priority: 2, spacing });
    }
  }

  /** While data is paged the container's group stays, since the user may be dragging in it. */
  private _resetPlotContainer(): void {
    const container = this._plotArea;
    if (!container) {
      return;
    }

    this._pagination.savePlotAreaLayout(container);
    if (this.paginationOptions()) {
      this._selections.get(container.alias)?.empty();
    } else {
      this.removeChild(container.alias);
    }
    container.destroy();
    this._plotArea = null;
  }

  /** A chart that is not interactive can be read, but a press is for what lies around it. */
  private _prepareRootContainer(root: Selection): void {
    const showsFocus = this._properties.get('interaction.enableKeyboard');
    const isStill = this._properties.get('interaction.noninteractiveMode');

    this._rootContainer = root.parent();
    this._rootContainer
      ?.attr('tabIndex', this._properties.get<number>('general.tabIndex'))
      .style('outline', showsFocus ? null : 'none')
      .style('pointer-events', isStill ? 'none' : null);
  }

  /** Its group is made before those of the children, so it lies beneath them. */
  private _renderBackground(root: Selection, rules: DisplayStyleRules | null): void {
    const background = this._background;

    background.setSize(this._size).setColor(rules?.background?.color);
    background.render(background.getParent() ?? this._appendHolder(root, 'background', 'SVG'));
  }

  /** A plot alone comes last. */
  private _renderChildren(rules: DisplayStyleRules | null): void {
    for (const [name, { module }] of this._children) {
      if (name !== 'plot') {
        module.render(this._selections.get(name)!, rules);
      }
    }
    this._children.get('plot')?.module.render(this._selections.get('plot')!, null, rules);
  }
}

export default ChartView;
