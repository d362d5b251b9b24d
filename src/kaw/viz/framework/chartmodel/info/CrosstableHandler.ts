import ObjectUtils from '../../common/util/ObjectUtils.ts';
import type { CrosstableValue, InfoEntry, InfoRow, MetaName } from '../datasetTypes.ts';
import Infos from './Infos.ts';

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

/** Values for the labels of named dimensions and the cells of named measures, in place of all earlier. */
const additionalData: InfoListProcessor = {
  type: 'additionalData',

  process(entry, value, dimensions, measures) {
    const items: unknown = entry.info === undefined ? [] : ObjectUtils.clone(entry.info);
    if (!Object.hasOwn(entry, 'info') || !Array.isArray(items)) {
      return;
    }
    const writers = [
      ...dimensions.map(({ name, index, location }) => ({
        name,
        write: (infos: unknown[]) =>
          Infos.writeLabels(value.analysisAxis![index].data[location], this.type, infos),
      })),
      ...measures.map(({ name, index, location }) => ({
        name,
        write: (infos: unknown[]) =>
          Infos.writeMeasure(value.measureValuesGroup![index].data[location], this.type, infos),
      })),
    ];

    for (const { write } of writers) {
      write([]);
    }
    for (const item of items) {
      if (Array.isArray(item?.infoValues)) {
        writers.find(({ name }) => name === item.name)?.write(item.infoValues);
      }
    }
  },
};

/** Texts in place of labels. A label that is mapped to itself has its own text again. */
const customLabel: InfoListProcessor = {
  type: 'customlabel',

  process({ info }, value) {
    if (!Array.isArray(info) || !value.analysisAxis) {
      return;
    }
    const sets: { name: string; values: unknown[]; infos?: unknown[] }[] = [
      ...Infos.labelSets(value),
      ...Infos.measureSets(value),
    ];

    for (const item of info) {
      for (const set of sets.filter(({ name }) => name === item?.name)) {
        const infos = (set.infos ?? Array.from(set.values, () => undefined)) as InfoRow;

        for (const [position, label] of set.values.entries()) {
          const mapping =
            Object.hasOwn(item.infoMappings ?? {}, String(label)) &&
            item.infoMappings[String(label)];
          if (mapping) {
            const isOwnText = mapping.type === 'string' && mapping.val === label;
            Infos.write(infos, position, this.type, isOwnText ? undefined : mapping);
          }
        }
        if (infos.some(Boolean)) {
          set.infos = infos;
        }
      }
    }
  },
};

const external = new Map([[additionalData.type, additionalData]]);
const internal = new Map([[customLabel.type, customLabel]]);

/** The processors of a cross table's info entries. Those of an external type are also kept as given. */
const CrosstableHandler = {
  register(processor: InfoListProcessor, isExternal?: boolean): void {
    (isExternal ? external : internal).set(processor.type, processor);
  },

  get(type: string): InfoListProcessor | undefined {
    return external.get(type) ?? internal.get(type);
  },

  getExternal(type: string): InfoListProcessor | undefined {
    return external.get(type);
  },

  storeInfo(store: InfoStore, entry: InfoEntry): void {
    if (CrosstableHandler.getExternal(entry.type) && Object.hasOwn(entry, 'info')) {
      store.set(entry.type, { type: entry.type, info: entry.info });
    }
  },

  /** Copies of the kept entries that hold anything. */
  mergeInfo(store: InfoStore): InfoEntry[] {
    return [...external.keys()].flatMap((type) => {
      const entry = store.get(type);
      return entry?.info === undefined ? [] : [ObjectUtils.clone(entry)];
    });
  },
};

export default CrosstableHandler;
