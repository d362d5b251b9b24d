import type { DataContext } from '../../../framework/chartmodel/types.ts';
import type { ChartSize } from '../../../framework/core/options.ts';
import layoutSizeOf from '../../../framework/interaction/layoutSizeOf.ts';
import { VizFrame as Frame } from '../../../vizframe/api/VizFrame.ts';
import type { FrameOptions } from '../../../vizframe/frame/viz/VizUtil.ts';
import MetadataFactory from '../../../vizservices/common/metadata/MetadataFactory.ts';
import type { Dataset } from '../../data/Dataset.ts';
import Constants from '../common/utils/Constants.ts';
import type { VizFrame } from '../VizFrame.ts';
import { type ErrorType, FrameNodes } from './FrameNodes.ts';
import withShapeStrings from './withShapeStrings.ts';

/** What the chart has not been told yet. */
export type Change = 'data' | 'feeds' | 'settings' | 'type' | 'locale';

const { ERROR_MESSAGE } = Constants;
const INVALID_DATA_CODE = '[50060]';
const REPLACING = { level: 'user', replace: true };
const FRAME_CONFIG = { controls: { morpher: { enabled: false } }, throwError: true };

/** From the chart's events to the control's. */
const EVENTS = {
  selectData: 'selectData',
  deselectData: 'deselectData',
  scroll: '_scroll',
  _zoomDetected: '_zoomDetected',
};

/** The chart of a chart control: it is made when there is data, is sent what has changed, and may fail. */
export class FrameChart {
  readonly changes = new Set<Change>();
  frame: Frame | null = null;
  /** The failure that is being shown. */
  errorType: ErrorType | null = null;
  /** While there is one, the chart is a sketch. */
  sketchHost: HTMLElement | undefined;

  private readonly _control: VizFrame;
  private _nodes: FrameNodes | undefined;
  private _template: string | undefined;
  private _dataset: Dataset | null = null;
  /** The chart has finished while a template was being prepared. */
  private _heldCompletion: object | undefined;

  constructor(control: VizFrame) {
    this._control = control;
  }

  /** They are made when they are first asked for: a sketch has no place in the document. */
  get nodes(): FrameNodes {
    this._nodes ??= new FrameNodes();
    return this._nodes;
  }

  /** Does nothing while nothing has changed, or the data is on its way. */
  render(template: string): void {
    const isRestyled = template !== this._template;
    const held = this._heldCompletion;

    this._heldCompletion = undefined;
    this._noteReplacements();
    if ((this.changes.size > 0 || isRestyled) && this._control._isDataReady()) {
      this._template = template;
      this._attempt(() => this._draw(template, isRestyled));
    } else if (held) {
      this._complete(held);
    }
  }

  /** At once where the chart is there; else the next render sends all settings. */
  update(options: FrameOptions): void {
    const { frame, _control: control } = this;
    if (!frame || control._theme.isPending) {
      this.changes.add('settings');
      return;
    }

    if (this.errorType !== 'NODATA') {
      this._nodes?.showDescription();
    }
    this._attempt(() => frame.update(control._theme.resolveNames(options)));
  }

  fit(): void {
    const { frame } = this;
    const size = frame ? this._measure() : undefined;
    const { width, height } = frame?.size() ?? {};

    if (frame && size && (size.width !== width || size.height !== height)) {
      this._attempt(() => frame.size(size));
    }
  }

  /** The next render makes a new chart. */
  clear(): void {
    this.frame?.destroy();
    this.frame = null;
    this._heldCompletion = undefined;
    this.changes.add('data').add('feeds');
  }

  fail(error: unknown): void {
    const control = this._control;
    const type = control.getUiConfig()?.showErrorMessage === false ? null : typeOf(error);

    if (type === 'MULTIPLEUNITS') {
      this.clear();
    } else if (type && type !== 'NODATA') {
      this._nodes?.removeDrawing();
    }
    if (type) {
      const message = control._errorInfo?.[type];
      this.errorType = type;
      this.nodes.showDescription(message ? { message } : FrameNodes.describe(type, error));
    }
    if (type !== 'NODATA') {
      control.fireRenderFail({ id: 'renderFail', error });
    }
  }

  private _noteReplacements(): void {
    const control = this._control;

    if (control.getDataset() !== this._dataset) {
      this._dataset = control.getDataset();
      this.changes.add('data');
    }
    const type = control._getCalculatedType();
    if (control._feeds.areNew()) {
      control._feeds.adopt(type);
      this.changes.add('feeds');
    } else if (control._feeds.followFields(type)) {
      this.changes.add('feeds');
    }
  }

  private _draw(template: string, isRestyled: boolean): void {
    const control = this._control;
    if (this.errorType && this.errorType !== 'NODATA') {
      // its drawing has been taken out of the document
      this.clear();
    }
    const options = this._getOptions(template, isRestyled);

    if (this.frame) {
      this.frame.update(options);
    } else if (options.data) {
      this.frame = this._createFrame(options);
    }
    this.changes.clear();
    if (this.sketchHost) {
      // a sketch is finished, and waiting for a turn would only keep it in memory
      this._complete({});
    } else {
      for (const subscribe of control._connections.values()) {
        subscribe();
      }
    }

    if (control._getVizDataset()?._FlatTableD?._data.length === 0) {
      throw ERROR_MESSAGE.NODATA;
    }
    this.errorType = null;
    this._nodes?.showDescription();
  }

  private _getOptions(template: string, isRestyled: boolean): FrameOptions {
    const control = this._control;
    const type = control._getCalculatedType();
    const chartType = MetadataFactory.require(type);
    const feeds = control._feeds.read(type);
    const has = (...any: Change[]) => !this.frame || any.some((one) => this.changes.has(one));
    // what the control adds to the settings of these depends on their data
    const isDecorated = type.includes('timeseries');
    const form = chartType.dataType() === 'CrossTableDataset' ? 'CrossTable' : 'FlatTable';

    return {
      type,
      template,
      sharedRuntimeScales: control._aRuntimeScales,
      disableIntervalSizeCheck: control._bDisableIntervalSizeCheck,
      ...((isRestyled || isDecorated || has('settings', 'type', 'feeds')) &&
        control._theme.resolveNames(control._settings.take(type, feeds))),
      // those that the former chart has made of its properties have the colours of its time
      ...(this.frame && this.frame.type() !== type && { scalesOption: REPLACING }),
      ...(has('data', 'type') && { data: control._getVizDataset() }),
      ...(has('feeds', 'type') &&
        feeds.length > 0 && { bindings: control._feeds.toBindings(type, feeds, `${form}Dataset`) }),
    };
  }

  private _createFrame(options: FrameOptions): Frame {
    const container = this.sketchHost ?? this.nodes.container;
    const isSketch = !!this.sketchHost;
    const frame = new Frame(
      { container, isSketch, size: this._measure(), ...options },
      FRAME_CONFIG,
    );

    for (const [ofChart, ofControl] of Object.entries(EVENTS)) {
      frame.on(ofChart, (event) => this._control.fireEvent(ofControl, event));
    }
    frame.on('_selectionDetails', (details) =>
      this._control.fireEvent('_selectionDetails', withShapeStrings(details)),
    );
    return isSketch ? frame : frame.on('initialized', (event) => this._complete(event ?? {}));
  }

  /** Nothing while the size of the control is unknown. An image has the size that the host asks for. */
  private _measure(): ChartSize | undefined {
    const root = this._control._settings.isForImage ? null : this._control.getDomRef();
    const { width = 0, height = 0 } = root ? layoutSizeOf(root) : {};
    const auto = !this._control._bDisableIntervalSizeCheck;

    return width && height ? { width, height, auto, invisibleRender: true } : undefined;
  }

  private _complete(event: object): void {
    if (this._control._theme.isPending) {
      this._heldCompletion = event;
    } else {
      this._control.fireRenderComplete(event);
    }
  }

  private _attempt(step: () => unknown): void {
    const selected = this.frame?._selectedContexts() ?? [];
    try {
      step();
    } catch (error) {
      this.fail(error);
    }
    if (selected.length > 0 && !this.frame?._selectedContexts().length) {
      this._tellOfLost(selected);
    }
  }

  /** A chart that is drawn with new data or settings drops its selection without a word. */
  private _tellOfLost(points: readonly DataContext[]): void {
    const name = 'deselectData';
    const data = points.map((point) => ({ target: null, data: point }));

    this._control.fireEvent(name, { name, type: 'dataPoint', data });
  }
}

export default FrameChart;

function typeOf(error: unknown): ErrorType {
  if (error === ERROR_MESSAGE.NODATA) {
    return 'NODATA';
  }
  if (error === ERROR_MESSAGE.MULTIPLEUNITS) {
    return 'MULTIPLEUNITS';
  }
  return String(error).includes(INVALID_DATA_CODE) ? 'INVALIDDATA' : 'OTHERS';
}
