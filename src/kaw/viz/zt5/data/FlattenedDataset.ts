import deepEqual from '../../../base/util/deepEqual.ts';
import type { AggregationBindingInfo } from '../../../ui/base/bindingRecords.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import type { Event } from '../../../ui/base/Event.ts';
import RenderingScheduler from '../../../ui/core/RenderingScheduler.ts';
import { ClientListBinding } from '../../../ui/model/ClientListBinding.ts';
import type { Context } from '../../../ui/model/Context.ts';
import type { ListBinding } from '../../../ui/model/ListBinding.ts';
import type { Context as V4Context } from '../../../ui/model/odata/v4/Context.ts';
import type { ODataModel as V4Model } from '../../../ui/model/odata/v4/ODataModel.ts';
import type { InfoEntry, PaginationOptions } from '../../framework/chartmodel/datasetTypes.ts';
import Constants from '../../framework/common/util/Constants.ts';
import type { ChartDataset } from '../../framework/core/options.ts';
import buildTables, { type BuiltTable } from './buildTables.ts';
import { Dataset } from './Dataset.ts';
import './DimensionDefinition.ts';
import './MeasureDefinition.ts';
import requestColumns from './requestColumns.ts';

/** An analytical binding knows how many rows there are in all. */
type RowBinding = ListBinding & {
  getTotalSize?(): number;
  getContexts(start?: number, length?: number, prefetch?: number): Context[];
};
type Form = keyof typeof buildTables;

const V2_MODEL = 'kaw.ui.model.odata.v2.ODataModel';
const V4_MODEL = 'kaw.ui.model.odata.v4.ODataModel';

/** The rows of a list in a model, with a definition for each column that a chart may show. */
export class FlattenedDataset extends Dataset {
  static {
    declareClass(this, 'kaw.viz.zt5.data.FlattenedDataset', {
      metadata: {
        library: 'kaw.viz',
        properties: {
          /** The dimensions that are not shown but travel with the data points. */
          context: { type: 'any', defaultValue: null },
        },
        aggregations: {
          dimensions: { type: 'kaw.viz.zt5.data.DimensionDefinition', multiple: true },
          measures: { type: 'kaw.viz.zt5.data.MeasureDefinition', multiple: true },
          /** Only to be bound, and without a template: it never has children. */
          data: {
            type: 'kaw.ui.core.Element',
            multiple: true,
            singularName: 'data',
            bindable: true,
            _doesNotRequireFactory: true,
          },
        },
        events: {
          dataRefresh: { parameters: { reason: 'string', updateAnalyticalInfo: 'boolean' } },
          dataChange: { parameters: { reason: 'string' } },
        },
      },
    });
  }

  declare _bInitializeBinding: boolean;
  declare _bUpdateAnalyticalInfo: boolean;
  declare _bDataReceiveError: boolean;
  declare _bReady: boolean;
  /** What the binding gave when it was last asked. */
  declare _lastRows: Context[];
  /** The rows to show; by default what the binding says, or all. */
  declare _range: { start?: number; length?: number };
  declare _oPagingOption: PaginationOptions | undefined;
  /** For a cross table; the first wins. */
  declare _info: InfoEntry[] | undefined;
  declare _defaultSelectionInfo: InfoEntry[] | undefined;
  /** Of the columns that a V4 model has been asked for. */
  declare _requestedPaths: Set<string>;
  /** Values have changed, and what that means for the chart is yet to be found out. */
  declare _willCompare: boolean;
  /** What was built last, until anything changes. */
  declare _built: (BuiltTable & { form: Form }) | undefined;

  constructor(...args: Arguments<FlattenedDataset>) {
    super(...args);
  }

  override init(): void {
    this._range = {};
    this._lastRows = [];
    this._bReady = this._willCompare = false;
    this._requestedPaths = new Set();
  }

  /** Columns come first, since some models read just what these show. */
  override applySettings(...[settings, ...rest]: Parameters<Dataset['applySettings']>): this {
    const { data, ...others } = settings ?? {};
    return super.applySettings(data ? { ...others, data } : others, ...rest);
  }

  override isReady(): boolean {
    return this._bReady;
  }

  override getVIZFlatDataset(): ChartDataset {
    return this._getZARNDataset('flat');
  }

  override getVIZCrossDataset(): ChartDataset {
    return this._getZARNDataset('cross');
  }

  override getVIZDataset(): ChartDataset | undefined {
    return this.isReady() && this.hasRows() ? this.getVIZCrossDataset() : undefined;
  }

  hasRows(): boolean {
    return this._built?.form === 'cross' || !!this._getDataContexts()?.length;
  }

  override findContext(point: object | null | undefined): Context | null {
    const at = (name: string): number => point && Reflect.get(point, name);
    const { form, rows } = this._built ?? {};

    return (
      (form === 'flat'
        ? rows?.[0][at(Constants.BINDING.CONTEXT_ID_NAME)]
        : rows?.[at('dii_a2')]?.[at('dii_a1')]) ?? null
    );
  }

  setRange(start?: number, length?: number): void {
    this._range = { start, length };
    this.invalidate();
  }

  setPagingOption(option: PaginationOptions | undefined): void {
    this._oPagingOption = option;
    this.invalidate();
  }

  info(entries: InfoEntry[] | undefined): void {
    this._info = entries;
    this.invalidate();
  }

  setDefaultSelection(entries: InfoEntry[] | undefined): void {
    this._defaultSelectionInfo = entries;
    this.invalidate();
  }

  override invalidate(origin?: object): void {
    this._built = undefined;
    super.invalidate(origin);
  }

  // what the binding calls

  override _bindAggregation(name: string, info: AggregationBindingInfo): void {
    if (name !== 'data') {
      super._bindAggregation(name, info);
      return;
    }
    this._bInitializeBinding = true;
    this._bUpdateAnalyticalInfo = false;
    try {
      super._bindAggregation(name, info);
    } finally {
      this._bInitializeBinding = false;
    }
    if (info.binding instanceof ClientListBinding) {
      // there are no children that would follow values which change within a row
      info.binding.enableExtendedChangeDetection(true);
    }
    info.binding?.attachDataReceived((event: Event) => this._onDataReceived(event));
    info.binding?.attachEvent('valuesChanged', () => this._onValuesChanged());
  }

  refreshData(reason: string): void {
    const binding = this._getRows();

    this._bDataReceiveError = this._bReady = false;
    if (this._bInitializeBinding && binding?.getTotalSize && binding.isRelative()) {
      this._bUpdateAnalyticalInfo = true;
    }
    const isAnalytical =
      !this._bInitializeBinding && this._bUpdateAnalyticalInfo && reason === 'refresh';
    this.fireDataRefresh({ reason, ...(isAnalytical && { updateAnalyticalInfo: true }) });
    // asking for the rows starts the request
    this._getDataContexts();
  }

  updateData(reason: string, { detailedReason }: { detailedReason?: string } = {}): void {
    if (detailedReason === 'AddVirtualContext') {
      this._requestedPaths.clear();
      this._requestColumns(this._getDataContexts() ?? []);
    } else if (detailedReason === 'RemoveVirtualContext') {
      // the rows are still to come
    } else if (!(this._bInitializeBinding && this._hasModel(V4_MODEL))) {
      this._bDataReceiveError = false;
      // after a failure, the list gives the rows that it goes back to only once: who asks again has it read again
      this._bReady = !this._readsOn();
      if (!this._bReady) {
        return;
      }
      this.fireDataChange({ reason });
      this.invalidate();
    }
  }

  // building

  _getZARNDataset(form: Form): ChartDataset {
    if (this._built?.form !== form) {
      const rows = (this._getDataContexts() ?? []).filter(Boolean);
      this._requestColumns(rows)?.then(() => this.invalidate());
      const table = buildTables[form]({
        dataContexts: rows,
        dimensions: this.getDimensions(),
        measures: this.getMeasures(),
        contexts: this.getContext(),
        pagingOption: this._oPagingOption,
        additionalInfo: this._info ?? this._defaultSelectionInfo,
      });
      this._built = { ...table, form };
    }
    return this._built.dataset;
  }

  /**
   * All rows, whatever the model's limit for lists is. Null while there is no binding. After a failed request those
   * that were left then, since asking for more would repeat it without end.
   */
  _getDataContexts(): Context[] | null {
    const binding = this._getRows();
    if (!binding) {
      return null;
    }
    if (!this._bDataReceiveError) {
      this._lastRows = this._askForRows(binding);
    }
    return this._lastRows;
  }

  _askForRows(binding: RowBinding): Context[] {
    const start = this._getStart();
    if (!this._isLimited() && !binding.getTotalSize) {
      // no length of the binding's: until it has read or counted all rows, that is about what it has
      return binding.getContexts(start, this._range.length ?? Infinity, Infinity);
    }
    const length =
      this._range.length ??
      this.getBindingInfo('data')!.length ??
      binding.getTotalSize?.() ??
      binding.getLength();
    const isUnknown = !this._oPagingOption && length === -1 && this._hasModel(V2_MODEL);
    return binding.getContexts(start, isUnknown ? undefined : length);
  }

  _getStart(): number {
    return this._range.start ?? this.getBindingInfo('data')!.startIndex ?? 0;
  }

  /** Whether the application wants only some of the rows at a time. */
  _isLimited(): boolean {
    return !!this._oPagingOption || this.getBindingInfo('data')!.length !== undefined;
  }

  /** The rows come in several answers. Until the last one the chart stays as it is: a part would pass for all. */
  _readsOn(): boolean {
    const rows = this._getDataContexts()!;
    return (
      !this._isLimited() &&
      !this._range.length &&
      this._getStart() + rows.length < this._getRows()!.getLength()
    );
  }

  _requestColumns(rows: Context[]): Promise<unknown> | undefined {
    const model = this._hasModel(V4_MODEL) ? (this._getRows()?.getModel() as V4Model) : undefined;
    const columns = [...this.getDimensions(), ...this.getMeasures()];
    return model?.bAutoExpandSelect
      ? requestColumns(
          rows as V4Context[],
          columns,
          this.getBindingInfo('data')?.model,
          this._requestedPaths,
        )
      : undefined;
  }

  /** The chart stays as it is. A part of the rows would pass for all of them: then it says that it has no data. */
  _onDataReceived(event: Event): void {
    const binding = this._getRows();
    if (event.getParameter('error') && binding && binding === event.getSource()) {
      if (this._lastRows.length < binding.getLength()) {
        this._lastRows = [];
      }
      this._bDataReceiveError = this._bReady = true;
      this.invalidate();
    }
  }

  /**
   * A value that none of the columns shows leaves the chart, and what is selected there, as they are. A save tells of
   * its rows one by one, and comparing takes all rows of the chart: once is enough.
   */
  _onValuesChanged(): void {
    const { _built: former } = this;
    this._built = undefined;
    if (this._willCompare) {
      return;
    }
    this._willCompare = true;
    RenderingScheduler.addPrerenderingTask(() => {
      this._willCompare = false;
      const isSame = () =>
        former && deepEqual(former.dataset.data(), this._getZARNDataset(former.form).data());
      // while the rows are being read again there are none to compare
      if (this._bReady && !this.isDestroyed() && !isSame()) {
        this.updateData('change');
      }
    });
  }

  _getRows(): RowBinding | undefined {
    return this.getBinding('data') as RowBinding | undefined;
  }

  _hasModel(className: string): boolean {
    return !!this._getRows()?.getModel()?.isA(className);
  }
}

export default FlattenedDataset;
