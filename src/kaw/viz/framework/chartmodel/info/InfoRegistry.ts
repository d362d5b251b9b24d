import ObjectUtils from '../../common/util/ObjectUtils.ts';
import type { CrosstableValue, InfoEntry, MetaName } from '../datasetTypes.ts';

export interface InfoListProcessor {
  type: string;
  process(
    entry: InfoEntry,
    value: CrosstableValue,
    dimensions: readonly MetaName[],
    measures: readonly MetaName[],
  ): void;
}

/** The entries that a dataset keeps, by type. */
export type InfoStore = Map<string, InfoEntry>;

/** The processors of a cross table's info entries. Those of an external type are also kept as given. */
export class InfoRegistry {
  private readonly _external = new Map<string, InfoListProcessor>();
  private readonly _internal = new Map<string, InfoListProcessor>();

  constructor(external: InfoListProcessor, internal: InfoListProcessor) {
    this.register(external, true);
    this.register(internal);
  }

  register(processor: InfoListProcessor, isExternal?: boolean): void {
    (isExternal ? this._external : this._internal).set(processor.type, processor);
  }

  get(type: string): InfoListProcessor | undefined {
    return this._external.get(type) ?? this._internal.get(type);
  }

  getExternal(type: string): InfoListProcessor | undefined {
    return this._external.get(type);
  }

  storeInfo(store: InfoStore, entry: InfoEntry): void {
    if (this.getExternal(entry.type) && Object.hasOwn(entry, 'info')) {
      store.set(entry.type, { type: entry.type, info: entry.info });
    }
  }

  /** Copies of the kept entries that hold anything. */
  mergeInfo(store: InfoStore): InfoEntry[] {
    return [...this._external.keys()].flatMap((type) => {
      const entry = store.get(type);
      return entry?.info === undefined ? [] : [ObjectUtils.clone(entry)];
    });
  }
}

export default InfoRegistry;
