/*
 * Keeps a private copy of a cross table's value and, beside it, axis and group objects built from
 * that copy. Setting the value rebuilds these objects, collects the names and drops the kept side
 * data; applying side data changes the copy and rebuilds the objects again. Lookups take a context
 * whose path holds positions, and read labels from the axes and a number from a measure's matrix.
 * The JSON form carries the value and the kept side data, and is read back in that order.
 */
import isPlainObject from '../../../base/util/isPlainObject.ts';
import LangManager from '../common/lang/LangManager.ts';
import FunctionUtils from '../common/util/FunctionUtils.ts';
import ObjectUtils from '../common/util/ObjectUtils.ts';
import refuse from '../common/util/refuse.ts';
import type {
  Cell,
  CrosstableContext,
  CrosstableValue,
  DatasetJSON,
  InfoEntry,
  MetaName,
} from './datasetTypes.ts';
import AnalysisAxis from './description/AnalysisAxis.ts';
import type DimensionLabels from './description/DimensionLabels.ts';
import MeasureValuesGroup, { type AxisSizes } from './description/MeasureValuesGroup.ts';
import CrosstableHandler from './info/CrosstableHandler.ts';
import Handler from './info/Handler.ts';
import type { InfoRegistry, InfoStore } from './info/InfoRegistry.ts';
import Infos from './info/Infos.ts';

export type Contexts = CrosstableContext | readonly (CrosstableContext | null | undefined)[];
/** A label may be shown as another text. */
export type NamedCell = { key: string; value: Cell; text?: string };
export type CellData<Part> = { dimension: Part | null; measure: Part | null };

/** Charts have a few; a list as long as any number that a saved table holds would take all memory. */
const MAX_GROUPS = 1000;
const JSON_ID = 'kaw.viz.data.CrosstableDataset';

/** A chart's data as labels on one or two axes, and groups of measures with a matrix of values each. */
export class CrosstableDataset {
  /**
   * Undefined until a value is set; side data applied before that goes into a throwaway object.
   */
  protected _value: CrosstableValue | undefined = undefined;
  protected readonly _infoHandlers: InfoRegistry = CrosstableHandler;
  /**
   * Stored at `index - 1`, so the list can have a hole: a lone axis with index 2 leaves position 0
   * empty. The groups work the same way.
   */
  private _axes: (AnalysisAxis | undefined)[] = [];
  private _groups: (MeasureValuesGroup | undefined)[] = [];
  private _dimensionNames: MetaName[] = [];
  private _measureNames: MetaName[] = [];
  private readonly _infos: InfoStore = new Map();

  /** Undefined for anything but the JSON form of a cross table. */
  static fromJSON<Dataset extends CrosstableDataset>(
    this: new () => Dataset,
    form: unknown,
  ): Dataset | undefined {
    if (!isPlainObject(form) || form.id !== JSON_ID || !Object.hasOwn(form, 'data')) {
      return undefined;
    }
    const dataset = new this();
    // The value has to come first, because setting it clears the side data and collects the names
    // that the info processors receive.
    dataset.data(form.data);
    dataset.info(ObjectUtils.clone(form.info));
    return dataset;
  }

  /** Reads a copy of the value, or adopts one. A refused value leaves the dataset unusable. */
  data(): CrosstableValue | undefined;
  data(value: CrosstableValue): this;
  data(value?: CrosstableValue): CrosstableValue | undefined | this {
    if (value === undefined) {
      return ObjectUtils.clone(this._value, true);
    }
    // Emptied before `init`, so that a refused value is not left with the names of the one before.
    this._dimensionNames = this._measureNames = [];
    this._value = ObjectUtils.clone(value, true);
    this.init(this._value);
    this._dimensionNames = this.getMetaNames(value, 'analysisAxis') ?? [];
    this._measureNames = this.getMetaNames(value, 'measureValuesGroup') ?? [];
    this._infos.clear();
    return this;
  }

  /**
   * Both numbers are positions counted from 0, and `index` is the place in the list, not the
   * entry's own `index` field. One entry with the names "A", "" and "B" gives A at 0/0 and B at
   * 0/2, since a set without a name is skipped but keeps its place.
   */
  getMetaNames(
    value: CrosstableValue | null | undefined,
    key: keyof CrosstableValue,
  ): MetaName[] | undefined {
    if (!value) {
      return undefined;
    }
    const entries: { data: { name: string }[] }[] = Array.isArray(value[key]) ? value[key] : [];
    return entries.flatMap((entry, index) =>
      (Array.isArray(entry?.data) ? entry.data : []).flatMap((set, location) =>
        set?.name ? [{ name: set.name, index, location }] : [],
      ),
    );
  }

  /** Describes the value as axes and groups, and refuses the first thing that does not fit. */
  init(value: CrosstableValue | null | undefined): void {
    this._axes = [];
    this._groups = [];
    // Stays undefined without axes. Each group is validated against the sizes that the previous
    // step returned, so the order of the groups counts.
    let sizes = value?.analysisAxis ? this._initAxes(value.analysisAxis) : undefined;

    for (const { index, data } of value?.measureValuesGroup ?? []) {
      if (value!.analysisAxis && this._groups[index - 1]) {
        FunctionUtils.error(`MeausreValuesGroup ${index} ${LangManager.get('IDS_ALREADY_EXISTS')}`);
      }
      // Tested before the slot is written, because writing at `index - 1` stretches the list:
      // index 1000 makes it 1000 long, and 1001 is refused.
      if (index > MAX_GROUPS) {
        FunctionUtils.error(`There is no chart with ${index} groups of measures`);
      }
      const group = new MeasureValuesGroup(data);
      sizes = group.validate(sizes);
      this._groups[index - 1] = group;
    }
  }

  /** Reads the kept entries, all or of one type, or writes side data into the value. */
  info(type?: string): InfoEntry[];
  info(infos: readonly InfoEntry[] | { type: string; value: unknown } | null | undefined): this;
  info(...args: [unknown?]): InfoEntry[] | this {
    const [given] = args;

    // The number of arguments tells a read from a write: `info()` lists the entries, while
    // `info(undefined)` changes nothing and returns the dataset.
    if (args.length === 0) {
      return this._infoHandlers.mergeInfo(this._infos);
    }
    if (typeof given === 'string') {
      return this._infos.has(given) ? [ObjectUtils.clone(this._infos.get(given)!)] : [];
    }
    if (given !== undefined && given !== null) {
      this._applyInfo(given, this._value ?? {});
      // The axes and groups were built before the processors changed the value, so they are built
      // anew. The collected names stay as they were.
      this.init(this._value);
    }
    return this;
  }

  hasFakeData(): boolean {
    return [...this._groups, ...this._axes].some((part) => part?.hasFakeData());
  }

  /**
   * Takes the matrix of the first measure as the size of all: 2 measures with 3 rows of 4 values
   * make 24. Missing values count too, and without measures the result is 0.
   */
  getDataPointCount(): number {
    const measures = this._groups.flatMap((group) => group?.getMeasureValues() ?? []);
    const rows = measures[0]?.getValues() ?? [];
    return measures.length * rows.length * (rows[0]?.length ?? 0);
  }

  /**
   * This is the highest axis index in use, holes included, so a caller must expect undefined from
   * `getAnalysisAxisByIdx`.
   */
  getAnalysisAxisCount(): number {
    return this._axes.length;
  }

  getAnalysisAxisByIdx(position: number): AnalysisAxis | undefined {
    return this._axes[position];
  }

  getMeasureValuesGroupCount(): number {
    return this._groups.length;
  }

  getMeasureValuesGroupByIdx(position: number): MeasureValuesGroup | undefined {
    return this._groups[position];
  }

  /** The labels of the first context's cell and the values of all contexts' cells, by name. */
  ctx2TableData(contexts: Contexts): CellData<Record<string, Cell>> | undefined {
    const data = this.ctx2ArrayData(contexts);
    // Of cells with the same key the last one wins, and the display text is dropped.
    const toRecord = (cells: NamedCell[] | null) =>
      cells && Object.fromEntries(cells.map(({ key, value }) => [key, value]));
    return data && { dimension: toRecord(data.dimension), measure: toRecord(data.measure) };
  }

  /**
   * An empty list gives null labels and an empty list of measures. A single context gives null for
   * a measure that does not exist, and undefined as a whole when it has no path.
   */
  ctx2ArrayData(contexts: Contexts): CellData<NamedCell[]> | undefined {
    if (Array.isArray(contexts)) {
      return {
        dimension: contexts[0] ? this._labelsAt(contexts[0]) : null,
        measure: contexts.flatMap((context) => (context && this._valueAt(context)) ?? []),
      };
    }
    const context = contexts as CrosstableContext | null | undefined;
    return (
      context?.path && {
        dimension: this._labelsAt(context),
        measure: this._valueAt(context),
      }
    );
  }

  toJSON(options?: { emptyDataset?: boolean }): DatasetJSON<CrosstableValue | undefined> {
    const data = this.data();

    // The emptied form leaves out the side data as well.
    if (options?.emptyDataset === true) {
      return { id: JSON_ID, data: data && Infos.empty(data) };
    }
    const info = this.info();
    return { id: JSON_ID, data, ...(info.length > 0 && { info }) };
  }

  private _initAxes(entries: NonNullable<CrosstableValue['analysisAxis']>): AxisSizes {
    // A missing axis counts as one position: if only the first is there and reports 12, the sizes
    // are [12, 1].
    const sizes: AxisSizes = [1, 1];

    if (entries.length > 2) {
      refuse('IDS_ERROR_NOT_ACCEPT_2_OR_MORE_AXES');
    }
    for (const { index, data } of entries) {
      if (index !== 1 && index !== 2) {
        refuse('IDS_ERROR_AXIS_INDEX_SHOULD_BE_1_OR_2');
      }
      if (this._axes[index - 1]) {
        refuse('IDS_ERROR_AXIS_ALREADY_EXIST', index);
      }
      const axis = new AnalysisAxis(data);
      sizes[index - 1] = axis.validate();
      this._axes[index - 1] = axis;
    }
    // An empty first axis empties both, so [0, 3] becomes [0, 0], whereas [3, 0] stays.
    return sizes[0] === 0 ? [0, 0] : sizes;
  }

  private _applyInfo(given: unknown, value: CrosstableValue): void {
    // A single object is applied through `Handler` but not kept, so `info()` does not list it.
    // Entries of a list are kept and applied, except those whose type has no processor.
    if (isPlainObject(given) && given.type && given.value) {
      Handler.get(given.type)?.process(given.value, value);
    }
    for (const entry of Array.isArray(given) ? given : []) {
      const processor = this._infoHandlers.get(entry?.type);
      if (processor) {
        this._infoHandlers.storeInfo(this._infos, entry);
        processor.process(entry, value, this._dimensionNames, this._measureNames);
      }
    }
  }

  protected _labelsAt({ path: { dii_a1, dii_a2 } }: CrosstableContext): NamedCell[] | null {
    const labels = [dii_a1, dii_a2].flatMap((position, axis) =>
      (this._axes[axis]?.getDimensionLabels() ?? []).map((one) => this._labelOf(one, position)),
    );
    // Without a first axis the answer is null, even if the second has labels.
    return this._axes[0] ? labels : null;
  }

  protected _labelOf(dimension: DimensionLabels, position: number): NamedCell {
    const text = dimension.textAt(position);
    return {
      key: dimension.getId(),
      value: dimension.getValues()[position],
      ...(text !== undefined && { text }),
    };
  }

  /**
   * `mg` and `mi` count from 0, and the matrix is read by row `dii_a2`, then column `dii_a1`. With
   * mg 0, mi 1, dii_a1 3 and dii_a2 0 it takes the first group's second measure, row 0, column 3.
   * A missing row gives an undefined value, a missing measure null.
   */
  protected _valueAt({ path }: CrosstableContext): NamedCell[] | null {
    const { mg, mi, dii_a1, dii_a2 } = path;
    const measure = this._groups[mg]?.getMeasureValues()[mi];
    return measure
      ? [{ key: measure.getId(), value: measure.getValues()[dii_a2]?.[dii_a1] }]
      : null;
  }
}

export default CrosstableDataset;
