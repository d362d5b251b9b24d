/*
 * Puts a chart that an extension draws itself into the ordinary chart frame. The definition's
 * metadata decides whether a title and a legend exist and which defaults they get, and the
 * constructor settles this before it registers the one plot as a child. Change flags collect until
 * a render finds a positive size; that render hands them to the plot, refreshes the built-in
 * components and the legend defaults, and then lets the base view draw. Data reaches the plot
 * separately through `_updateData`, and a helper answers the tooltip requests.
 */
import type { ChartBinding } from '../../framework/binding/types.ts';
import type Selection from '../../framework/common/svg/Selection.ts';
import Constants from '../../framework/common/util/Constants.ts';
import type { PropertyTree, ScaleDefinition } from '../../framework/core/options.ts';
import type Runtime from '../../framework/core/Runtime.ts';
import type { ChangeSet, ViewClass } from '../../framework/core/seams.ts';
import type { ExtensionChartClass } from '../../framework/extension/BaseChart.ts';
import ExtensionConstants from '../../framework/extension/Constants.ts';
import type { LegendHolder, RenderOptions } from '../components/contracts.ts';
import ExtensionColorLegend from '../components/legend/ExtensionColorLegend.ts';
import ExtensionPlot from '../components/plots/ExtensionPlot.ts';
import ChartProperties from '../metadata/ChartProperties.ts';
import type { RawData } from './ChartData.ts';
import ChartView, { type ChartViewOptions, type LegendDefinition } from './ChartView.ts';
import ExtensionTooltip from './ExtensionTooltip.ts';
import LifeEvents from './LifeEvents.ts';

interface ExtensionViewOptions extends ChartViewOptions {
  definition: ExtensionChartClass;
}

/** The application binds nothing for an extension chart: the model holds just the data as given. */
interface ExtensionRawData extends RawData {
  bindings?: readonly ChartBinding[];
  scaleDefinitions?: readonly ScaleDefinition[];
}

const LEGEND_GROUP = Constants.LEGEND_GROUP.KEY;
const BEHAVIOR_TYPE = 'interaction.behaviorType';
const FIXED = { readonly: true, serializable: false };

/** The frame of an extension chart: the title and legend that it asks for, around a plot that stays. */
export class ExtensionChartView extends ChartView {
  /**
   * `declare` narrows the type without creating a field, which could otherwise overwrite what the
   * base constructor stored. The `id` initializer reads these options as soon as that constructor
   * returns.
   */
  declare readonly _options: ExtensionViewOptions;
  declare _rawData: ExtensionRawData | null;
  readonly id = this.getDefintion().metadata.id;
  private readonly _plot: ExtensionPlot;
  private readonly _tooltip = new ExtensionTooltip(this);
  /** Since the last render. */
  private _changes: Partial<ChangeSet> = {};

  constructor(runtime: Runtime, options: ExtensionViewOptions) {
    super(runtime, options);
    this._configureTitle();
    this._configureLegend();

    this._plot = new ExtensionPlot(runtime, { name: 'plotArea', definition: options.definition });
    this._plotArea = this._plot;
    this.setChild('plot', this._plot, { priority: 3 });
    this._plot.setBuiltInComponent(this._children);
    this._awaitFirstDrawing();
  }

  /** The view of one type of extension chart. */
  static for(definition: ExtensionChartClass): ViewClass {
    // The definition comes after the spread, so it wins over one in the options, and the class can
    // be constructed with just a runtime and ordinary view options.
    return class extends ExtensionChartView {
      constructor(runtime: Runtime, options: ChartViewOptions) {
        super(runtime, { ...options, definition });
      }
    };
  }

  getDefintion(): ExtensionChartClass {
    return this._options.definition;
  }

  isAtDesignTime(): boolean {
    return this._properties.get(BEHAVIOR_TYPE) === 'DesignTimeBehavior';
  }

  /** They add up while the chart has no room to draw in. */
  changes(changes: ChangeSet): void {
    // Flags already raised are spread last, so a later false can't lower them: a flag that is true
    // in one call and false in the next is still true when the plot gets it.
    const earlier = Object.entries(this._changes).filter(([, isChanged]) => isChanged);
    this._changes = { ...changes, ...Object.fromEntries(earlier) };
  }

  override render(root: Selection, reasons?: RenderOptions): void {
    // Leaving here, before the flags are handed over and cleared, keeps them for the first render
    // that has room.
    if (!(this._size.width > 0 && this._size.height > 0)) {
      return;
    }
    this._plot.changes(this._changes);
    this._changes = {};
    this._plot.updateBuiltInComponents();
    this._prepareLegend();
    super.render(root, reasons);

    // Later siblings are painted on top in SVG, so the plot's node moves to the end of its parent.
    // If it is already last, the DOM is left alone.
    const { node } = this._selections.get('plot') ?? {};
    if (node?.nextSibling) {
      node.parentNode?.appendChild(node);
    }
  }

  override destroy(): void {
    this._tooltip.destroy();
    super.destroy();
  }

  /** The chart itself fires "initialized" and "renderComplete", when it has drawn. */
  override _dispatchInitialized(): void {
    LifeEvents.fireReady(this);
  }

  override _addDefaultProperties(): void {
    this._properties.add(ChartProperties.getFrameProperties());
    this._properties.add({
      'plotArea.colorPalette': { defaultValue: null },
      'plotArea.dataPointStyle': { defaultValue: null },
    });
  }

  override _createTitle(): void {
    if (this._requestFor('title')) {
      super._createTitle();
    }
  }

  override _createLegendHolder(): LegendHolder | null {
    return this._requestFor('legend') ? super._createLegendHolder() : null;
  }

  override _getLegendDefinitions(): LegendDefinition[] {
    return [
      { key: 'legend', create: (runtime, name) => new ExtensionColorLegend(runtime, { name }) },
    ];
  }

  _getDataItems(): string[] {
    return this.getDefintion().metadata.bindingDefinition?.map(({ id }) => id) ?? [];
  }

  /**
   * Hands out the same plot on each call, so its listeners and state carry over; the constructor
   * must have set it first.
   */
  _createPlotContainer() {
    return { key: 'plot', module: this._plot } as const;
  }

  /** The legend keeps its items: it gets them from the chart, not from the data. */
  override _updateData(): void {
    const { dataModel, bindings, scaleDefinitions: scales } = this._rawData!;

    // Without raw data the plot isn't called and keeps what it was last given.
    if (dataModel._rawData) {
      this._plot.setRawData({ data: dataModel._rawData, bindings, scales });
    }
  }

  /** From the start, since a chart may announce its drawing within its first render. */
  private _awaitFirstDrawing(): void {
    for (const type of ['initialized', 'renderComplete']) {
      this._plot.getDispatch().on(`${type}.chartview`, () => {
        // Whichever of the two events comes first sets the flag, so the host is told once and
        // later drawings pass silently.
        if (!this._initialized) {
          this._initialized = true;
          LifeEvents.notifyHost();
        }
      });
    }
  }

  /** The properties with which the chart asks for a component; nothing where it does not. */
  private _requestFor(component: 'title' | 'legend'): PropertyTree | undefined {
    const entry = this.getDefintion().metadata.builtInComponents?.find(
      ({ name }) => name === ExtensionConstants.ModuleName[component],
    );
    // A component listed without properties yields an empty object, which is still truthy; callers
    // can thus tell "asked for, no settings" from "not asked for".
    return entry && (entry.properties ?? {});
  }

  private _configureTitle(): void {
    const title = this._requestFor('title');

    // A title without a position of its own goes to the top; one that was not asked for is hidden
    // by default.
    this._properties.setDefault('title.layout.position', title?.position ?? 'top');
    this._properties.setDefault({ title: title ?? { visible: false } });
  }

  private _configureLegend(): void {
    const legend = this._requestFor('legend');
    if (!legend) {
      this._exposeMoreEvents('showTooltip', 'hideTooltip');
      return;
    }

    this._properties.setDefault({ legend });
    // The property is added just when the chart names a position; otherwise `_prepareLegend` falls
    // back to 'right'.
    if ('position' in legend) {
      this._properties.add('legend.position', { defaultValue: legend.position });
    }
    this._properties.add('interaction.selectability', {
      plotLassoSelection: { ...FIXED, defaultValue: false },
      legendSelection: { ...FIXED, defaultValue: true },
    });
  }

  /** Only defaults change, so what the user has set stays in force. */
  private _prepareLegend(): void {
    const properties = this._properties;

    if (this._children.has(LEGEND_GROUP)) {
      const position = properties.get('legend.position') || 'right';

      properties.setDefault(`${LEGEND_GROUP}.layout.position`, position);
      // The design-time check reads the same property whose default is set here, so a chart in
      // design mode keeps its behavior type.
      if (!this.isAtDesignTime()) {
        properties.setDefault(BEHAVIOR_TYPE, 'ExtensionBehavior');
      }
    }
  }
}

export default ExtensionChartView;
