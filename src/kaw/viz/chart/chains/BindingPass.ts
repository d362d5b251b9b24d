import Bindings from '../../framework/binding/Bindings.ts';
import type { PassInput } from '../../framework/binding/ChainRegistry.ts';
import type {
  ChartBinding,
  DataModelOptions,
  MeasureNamesItem,
} from '../../framework/binding/types.ts';
import type { ContextEntry } from '../../framework/chartmodel/datasetTypes.ts';
import type { FieldMetadata } from '../../framework/chartmodel/types.ts';
import Constants from '../../framework/common/util/Constants.ts';
import ParsedData from './ParsedData.ts';

/** Where the rows stand among the tuples of one grouped feed. */
export interface IndexLevel {
  /** The number of tuples. */
  size: number;
  /** The number of tuples that each row is in: one, or one for each measure. */
  width: number;
  /** At row × width + measure the position of that tuple; -1 where it has been dropped. */
  positions: Int32Array;
}

export type DimensionEntry = string | MeasureNamesItem;

const { MEASURE_NAMES, CONTEXT_ID_NAME } = Constants.BINDING;

/** What the steps of a chain share while they bind one table. */
export class BindingPass {
  readonly input: PassInput;
  readonly options: DataModelOptions;
  readonly parsedData: ParsedData;
  /** The measures that the measure-names field stands for. */
  readonly measureNames: readonly string[];
  /** One level for each feed that has been grouped so far, outermost first. */
  readonly multiDimensionIndex: IndexLevel[] = [];

  constructor(input: PassInput) {
    this.input = input;
    this.options = input.options;
    this.parsedData = new ParsedData(input);
    this.measureNames = Bindings.measureNames(input.bindings).filter((id) =>
      this.parsedData.field(id),
    );
  }

  /** The fields of a binding that the table has, and the measure names. */
  entriesOf({ source }: ChartBinding): DimensionEntry[] {
    return (source ?? []).filter((item): item is DimensionEntry =>
      typeof item === 'string'
        ? this.parsedData.field(item) !== undefined
        : Bindings.isMeasureNames(item),
    );
  }

  fieldsOf(binding: ChartBinding): string[] {
    return Bindings.fieldIds(this.entriesOf(binding));
  }

  /** Several measures cannot be told apart without their names; then only the last one is shown. */
  shownMeasuresOf(binding: ChartBinding): string[] {
    const ids = this.fieldsOf(binding);
    return ids.length === this.measureNames.length ? ids : ids.slice(-1);
  }

  /** The first of these feeds that has this role for the scales. */
  feedWithRole(feeds: readonly string[] | undefined, role: string): string | undefined {
    return feeds?.find((feed) => this.input.feeds.get(feed)?.role === role);
  }

  buildMetaData(entries: readonly (ContextEntry | MeasureNamesItem)[]): FieldMetadata[] {
    return entries.map((entry) => {
      if (typeof entry === 'string') {
        return this._metadataOf(entry);
      }
      if ('id' in entry) {
        return {
          ...this._metadataOf(entry.id),
          ...(entry.showInTooltip && { showInTooltip: true }),
        };
      }
      const values = this.measureNames.map((id) => ({ id, name: this.parsedData.field(id)!.name }));
      return { id: MEASURE_NAMES, type: 'Dimension', values };
    });
  }

  private _metadataOf(id: string): FieldMetadata {
    const field = this.parsedData.field(id)!;
    const { name, semanticType, dataType, formatString, inResult, unit } = field;
    if (id === CONTEXT_ID_NAME) {
      return { id, name };
    }
    return {
      id,
      name,
      type: semanticType as FieldMetadata['type'],
      dataType,
      ...(formatString && { formatString }),
      ...('max' in field && { max: field.max }),
      ...('min' in field && { min: field.min }),
      ...(inResult && { hidden: true }),
      ...(unit && { unit }),
    };
  }
}

export default BindingPass;
