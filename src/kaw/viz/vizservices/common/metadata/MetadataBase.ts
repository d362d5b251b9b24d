/*
 * Keeps one engine's record of a chart type and answers the services' questions about it in a
 * common form. Subclasses read the record through the abstract methods, while the base class calls
 * them on first request and keeps what they return. The sorted binding definitions are built from
 * the unsorted ones, and the adapted property tree drives the clean-up of a caller's properties.
 */
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import { BindingDef } from './BindingDef.ts';

export type DatasetType = 'FlatTableDataset' | 'CrossTableDataset' | 'RawDataset';

/** Null marks a property, whose value is taken whole; anything else is a group. */
export interface PropertiesDef {
  [name: string]: PropertiesDef | null;
}

const DATASET_TYPES = new Map<unknown, DatasetType>([
  ['kaw.viz.api.data.CrosstableDataset', 'CrossTableDataset'],
  ['kaw.viz.api.data.FlatTableDataset', 'FlatTableDataset'],
  ['raw', 'RawDataset'],
]);

interface EngineRecord {
  isBuiltIn?: boolean;
  dataType?: string;
}

/** A chart type as the services see it. Each engine has a subclass, which reads its own record. */
export abstract class MetadataBase<Raw extends EngineRecord = EngineRecord> {
  protected readonly _raw: Raw;
  private readonly _datasetType: DatasetType;
  private _bindingDefs?: BindingDef[];
  private _sortedDefs?: BindingDef[];
  private _propertiesDef?: PropertiesDef;

  constructor(raw: Raw, datasetType: DatasetType) {
    this._raw = raw;
    this._datasetType = datasetType;
  }

  abstract getName(): string | undefined;

  abstract dataScale(): unknown;

  abstract getRawPropertiesDef(): object | undefined;

  protected abstract _adaptBindingDefs(): BindingDef[];

  /** The definitions within a group; nothing for a property. */
  protected abstract _membersOf(definition: object): object | undefined;

  raw(): Raw {
    return this._raw;
  }

  /**
   * The computed key comes last, so it overrides one of the two false entries with true.
   */
  support() {
    return {
      dataset: { CrossTableDataset: false, FlatTableDataset: false, [this._datasetType]: true },
    };
  }

  isBuiltIn(): boolean | undefined {
    return this._raw.isBuiltIn;
  }

  /**
   * A data type that the record names and the map lists wins over the constructor's. A record with
   * 'raw' answers 'RawDataset', although support() goes by the constructor's type alone.
   */
  dataType(): DatasetType {
    return DATASET_TYPES.get(this._raw.dataType) ?? this._datasetType;
  }

  getBindingDefs(): readonly BindingDef[] {
    return (this._bindingDefs ??= this._adaptBindingDefs());
  }

  getBindingDefsWithBVRSorting(): readonly BindingDef[] {
    return (this._sortedDefs ??= BindingDef.sorted(this.getBindingDefs(), 'bvrPriority'));
  }

  getPropertiesDef(): PropertiesDef | undefined {
    const raw = this.getRawPropertiesDef();
    return raw && (this._propertiesDef ??= this._adaptProperties(raw));
  }

  /** Deletes in place what the type does not define. A type without definitions takes everything. */
  removeInvalidProperty(properties: PropertyTree): void {
    const definitions = this.getPropertiesDef();
    if (definitions) {
      removeUndefined(properties, definitions);
    }
  }

  /**
   * A group with no members becomes an empty object, not null, so removeInvalidProperty deletes
   * whatever a caller has put inside it.
   */
  private _adaptProperties(group: object): PropertiesDef {
    return Object.fromEntries(
      Object.entries(group).map(([name, definition]) => {
        const members = isPlainObject(definition) && this._membersOf(definition);
        return [name, members ? this._adaptProperties(members) : null];
      }),
    );
  }
}

export default MetadataBase;

/**
 * With definitions {a: {b: null}}, the properties {a: {b: 1, c: 2}, d: 3} end as {a: {b: 1}}.
 * Object.entries has listed the names beforehand, so deleting does not disturb the loop. A group's
 * value that is not a plain object stays as it is.
 */
function removeUndefined(properties: PropertyTree, definitions: PropertiesDef): void {
  for (const [name, value] of Object.entries(properties)) {
    if (!Object.hasOwn(definitions, name)) {
      delete properties[name];
    } else if (definitions[name] && isPlainObject(value)) {
      removeUndefined(value, definitions[name]);
    }
  }
}
