/*
 * Holds the type, properties, CSS, dataset and feeding of one chart and passes them on to its
 * controller. The base's constructor runs the launch, which merges the template with the caller's
 * options, converts the data and starts the controller. Later changes go through update(), which
 * converts new data in the same way and renders once at the end. The dataset is kept as it was
 * given, so that it can be converted again when only the feeding changes. After destroy() the
 * controller is null, and calls meant for it do nothing or answer a default.
 */
import type { Size } from '../../../ui/dom/Geometry.ts';
import type { FeedingEntry } from '../../framework/chartmodel/feed/feeder.ts';
import TemplateManager from '../../framework/common/template/TemplateManager.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import refuse from '../../framework/common/util/refuse.ts';
import type { ExportOptions, PropertyTree } from '../../framework/core/options.ts';
import SvgText from '../../framework/export/SvgText.ts';
import type { Feeding } from '../api/core/datasets.ts';
import type FlatTableDataset from '../api/data/FlatTableDataset.ts';
import VizManifests from '../api/manifest/Viz.ts';
import Analyzer from '../base/utils/log/Analyzer.ts';
import config from '../config.ts';
import CrosstableDataset from '../data/CrosstableDataset.ts';
import createDataAdapter from '../data/createDataAdapter.ts';
import flatFeeding from '../data/flatFeeding.ts';
import type { SelectionObject } from '../data/handler/RuntimeSelectionDataHandler.ts';
import MultiAxesDataAdapter from '../data/MultiAxesDataAdapter.ts';
import type { FlatFeeding } from '../data/utils/TF2CTFConvertUtil.ts';
import type { PropertyZone } from '../modules/util/propertyZone.ts';
import type { FeedingZone } from '../util/feedingZones/types.ts';
import ChartApplicationBase, { type LaunchOptions } from './ChartApplicationBase.ts';
import ChartController from './ChartController.ts';

/**
 * A part that is left out stays as it is; null does the same for every part but the feeding.
 */
export interface ChartChanges {
  properties?: PropertyTree | null;
  css?: string | null;
  cssProperty?: { selector: string; style: string; value: unknown } | null;
  data?: unknown;
  /** Null takes the present one away. */
  feeding?: Feeding | null;
}

/** How a chart limits what it draws on a canvas. */
interface CanvasLimits {
  max_canvas?: number;
}

const FLAT_TABLE = 'kaw.viz.api.data.FlatTableDataset';

/**
 * These types draw a mark also where no row is: 30 KB of rows, each with members of its own, would hold the page for
 * good.
 */
const DRAWS_GAPS = /heatmap|column|bar|combination/;
/**
 * Compared with the dataset's count of data points; exactly 150,000 still pass.
 */
const MAX_PLACES = 150_000;

/**
 * One classic chart in an element of the page. It keeps what the chart is made of, and turns its data
 * into the form that the chart's type reads.
 */
export class ChartApplication extends ChartApplicationBase {
  /**
   * The base's constructor reads this from the class and creates the controller before the launch,
   * which therefore can rely on having one.
   */
  static override readonly RootControllerClass = ChartController;

  // set at the launch, which runs in the base's constructor
  declare controller: ChartController | null;
  /**
   * With "declare" no field is initialised here. An initialiser would run after the base's
   * constructor and wipe out what the launch has stored.
   */
  declare _templateId: string | null;
  declare _vc_vizType: string;
  declare _vc_dataset: unknown;
  declare _vc_feeding: Feeding | null | undefined;
  declare _vc_properties: PropertyTree;
  declare _vc_css: string;
  /** How many data points are drawn on a canvas at most. */
  declare max_canvas: number;

  /**
   * The order matters: the canvas limit is looked up by the type, and converting the data reads
   * both. An error thrown here makes the base destroy the chart and throw it on.
   */
  override appDidFinishLaunching({ launchOptions }: { launchOptions: LaunchOptions }): void {
    const { vizType, options, template: id = null, css, data, feeding, events } = launchOptions;

    this.vizFrame.suppressMouseOnMobile(false);
    this._templateId = id;
    const template = id ? TemplateManager.get(id) : TemplateManager.current();
    // The caller's options come after the template's properties, and both go into a new object.
    this._vc_properties = Analyzer.profile('Property:merge_with_template', () =>
      ObjectUtils.extend(true, {}, template?.props?.(vizType), options),
    );
    this._vc_vizType = vizType;
    // The caller's CSS follows the template's, so that at equal specificity its rules win.
    this._vc_css = (template?.css ?? '') + (css ?? '');
    this.max_canvas = this._canvasLimit();

    const chartData = Analyzer.profile('Data:turn_to_adapter', () =>
      this._toChartData(data.rawData, feeding),
    );
    this._vc_dataset = data.rawData;
    // The feeding in force is kept, which for a flat table can have one more feed than the caller
    // gave.
    this._vc_feeding = chartData.feeding;
    this.controller!.initUIComponent({
      vizType,
      dataset: chartData.form,
      option: this._vc_properties,
      css: this._vc_css,
      events,
      rawData: rawDataOf(data.rawData),
    });
  }

  /** Makes the changes, and draws the chart once after them. */
  update(changes?: ChartChanges | null): void {
    const { properties, css, cssProperty, data, feeding } = changes ?? {};
    // Undefined means that the feeding is unchanged, while null is a change and has the data
    // converted again.
    const hasNewData = Boolean(data) || feeding !== undefined;

    if (properties) {
      this.updateProperties(properties);
    }
    if (css) {
      this.css(css);
    }
    if (cssProperty) {
      this.cssProperty(cssProperty);
    }
    // The half that was not given comes from what is kept: new data alone goes with the present
    // feeding, a new feeding alone with the present dataset.
    if (hasNewData) {
      this._updateData(
        data || this._vc_dataset,
        feeding === undefined ? this._vc_feeding : feeding,
      );
    }
    if (properties || css || cssProperty || hasNewData) {
      this.controller?.render();
    }
  }

  size(): Size;
  size(size: Partial<Size> & { auto?: boolean }): this;
  size(size?: Partial<Size> & { auto?: boolean }): Size | this {
    if (!size) {
      return this.vizFrame.size();
    }
    const { width, height, auto } = size;

    // Without a boolean the present mode stays.
    if (typeof auto === 'boolean') {
      this.vizFrame.autoResize(auto);
    }
    // Both lengths are needed, and following the holder goes before them: a width of 400 alone
    // changes nothing, nor do 400 and 300 together with auto set to true.
    if (width && height && auto !== true) {
      this.vizFrame.size({ width, height });
    }
    return this;
  }

  template(): string | null {
    return this._templateId;
  }

  /** Takes a dataset without drawing it. */
  setDataset(dataset: CrosstableDataset): void {
    this._vc_dataset = dataset;
    // No limit applies on this path, so the adapter gets the data whole, unlike in an update.
    this.controller?.setDataset(
      this._vc_createAdapter(this._vc_vizType, dataset, this._vc_feeding, Infinity),
    );
  }

  getDataset(): unknown {
    return this._vc_dataset;
  }

  /** Takes properties without drawing the chart. */
  updateProperties(properties: PropertyTree): void {
    // Once the chart is destroyed, the kept properties stay as they were.
    if (this.controller) {
      this._vc_properties = properties;
      this.controller.updateProperties(properties);
    }
  }

  // What the controller answers

  css(...given: Parameters<ChartController['css']>): string | undefined {
    return this.controller?.css(...given);
  }

  cssProperty(...given: Parameters<ChartController['cssProperty']>): unknown {
    return this.controller?.cssProperty(...given);
  }

  getSelectedObjects(options?: unknown): SelectionObject[] {
    return this.controller?.getSelectedObjects(options) as SelectionObject[];
  }

  setSelectedObjects(selection: unknown, options?: unknown): unknown {
    return this.controller?.setSelectedObjects(selection, options);
  }

  selectedPropertyZone(...given: unknown[]): unknown {
    const result = this.controller?.selectedPropertyZone(...given);
    // The number of arguments decides, so even an explicit undefined counts as setting and answers
    // the chart for chaining.
    return given.length > 0 ? this : result;
  }

  getPropertyZone(): PropertyZone[] | undefined {
    return this.controller?.getPropertyZone();
  }

  getAllFeedingZone(): FeedingZone[] | undefined {
    return this.controller?.getAllFeedingZone();
  }

  exportToSVGString(options?: ExportOptions): string {
    return this.controller?.exportToSVGString(options) ?? SvgText.EMPTY;
  }

  supportExportToSVG(): boolean {
    return this.controller?.supportExportToSVG() ?? false;
  }

  override getSupportedEvents(): unknown[] {
    return this.controller?.getSupportedEvents() ?? [];
  }

  getProperties(): PropertyTree | undefined {
    return this.controller?.getProperties();
  }

  // Data

  /** What the feeds do not take is refused before anything of it is kept. */
  private _updateData(dataset: unknown, feeding: Feeding | null | undefined): void {
    // This can throw, so it comes first: the old dataset and feeding then stay in force, and the
    // controller hears nothing.
    const data = this._toChartData(dataset, feeding);

    this._vc_dataset = dataset;
    this._vc_feeding = data.feeding;
    this.controller?.setDataset(data.form);
    this.controller?.updateRawData(rawDataOf(dataset));
  }

  /** The form in which the modules of the chart's type read the dataset, with the feeding in force. */
  private _toChartData(
    dataset: unknown,
    feeding: Feeding | null | undefined,
  ): { form: unknown; feeding: Feeding | null | undefined } {
    const vizType = this._vc_vizType;
    const type = VizManifests.get(vizType)[0];
    const isCrosstable = dataset instanceof CrosstableDataset;

    // A missing dataset comes here too and yields an empty adapter. A flat table goes on to the
    // next branch, even for a type that reads adapters.
    if (type.legacyDataAdapter && (isCrosstable || !dataset)) {
      return {
        form: this._vc_createAdapter(
          vizType,
          isCrosstable ? dataset : null,
          feeding,
          this.max_canvas,
        ),
        feeding,
      };
    }
    if (isFlatTable(dataset)) {
      const feeds = type.allFeeds();
      const fields = feeding as FlatFeeding | null | undefined;
      // Completed before the check below, which has to judge the feeding that will really be used.
      const complete = flatFeeding.checkNeedAutoMNDFeed(feeds, fields)
        ? flatFeeding.autoMNDFeed(fields!, feeds)
        : fields;
      flatFeeding.checkFlatTableFeedingAcceptable(dataset, complete, feeds);
      // The completed feeding is handed back as well, so that a later update with data alone
      // starts from it.
      return { form: { dataset, feeding: complete, vizType }, feeding: complete };
    }
    // A crosstable is wrapped with its feeding and type; anything else, null included, is passed
    // on untouched.
    return { form: isCrosstable ? { dataset, feeding, vizType } : dataset, feeding };
  }

  /** A limit that is no finite number leaves the data whole. Without a dataset there is nothing to see. */
  private _vc_createAdapter(
    vizType: string,
    dataset: CrosstableDataset | null | undefined,
    feeding: Feeding | null | undefined,
    limit: number,
  ): MultiAxesDataAdapter {
    if (!dataset) {
      const adapter = new MultiAxesDataAdapter();
      adapter.emptyDataset(true);
      return adapter;
    }
    // Checked before the adapter is built, and whatever the limit is. The pattern matches anywhere
    // in the type's name, but only in lower case.
    if (DRAWS_GAPS.test(vizType) && dataset.getDataPointCount() > MAX_PLACES) {
      refuse('IDS_ERROR_TOO_MANY_PLACES');
    }
    const feeds = VizManifests.get(vizType)[0].allFeeds(true);
    return createDataAdapter(feeds, dataset, feeding as readonly FeedingEntry[], limit);
  }

  private _canvasLimit(): number {
    const { max_canvas: limit } = config.get<CanvasLimits>(this._vc_vizType) ?? {};
    // Without canvas drawing, or with a limit that is missing or 0, this falls through to
    // Infinity. With canvas drawing and a limit of 5000 it answers 5000.
    return (config.enableCanvg() && limit) || Infinity;
  }
}

/** Those of both engines count. */
function isFlatTable(dataset: unknown): dataset is FlatTableDataset {
  // Compares the type's name instead of the class, since instanceof would know the tables of one
  // class only.
  return (dataset as { type?: string } | null | undefined)?.type === FLAT_TABLE;
}

function rawDataOf(dataset: unknown): unknown {
  // The controller gets the table inside a flat dataset, and any other dataset as it is.
  return isFlatTable(dataset) ? dataset._FlatTableD : dataset;
}

export default ChartApplication;
