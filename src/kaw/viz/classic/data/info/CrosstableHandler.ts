import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type { InfoRecord, MeasureSet } from '../../../framework/chartmodel/datasetTypes.ts';
import customLabel from '../../../framework/chartmodel/info/customLabel.ts';
import InfoRegistry, {
  type InfoListProcessor,
} from '../../../framework/chartmodel/info/InfoRegistry.ts';
import Infos from '../../../framework/chartmodel/info/Infos.ts';
import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';

type CellInfo = (row: number, column: number) => unknown;

/**
 * Values for the labels of named dimensions and the cells of named measures, in place of all earlier.
 * The values of labels also go to all cells of their member, where they join what is there.
 */
const additionalData: InfoListProcessor = {
  type: 'additionalData',

  process(entry, value, dimensions, measures) {
    const items = entry.info ?? [];
    if (!Object.hasOwn(entry, 'info') || !Array.isArray(items)) {
      return;
    }
    const labelSets = dimensions.map(({ name, index, location }) => {
      const axis = value.analysisAxis![index];
      return { name, isOnFirstAxis: axis.index === 1, set: axis.data[location] };
    });
    const measureSets = measures.map(({ name, index, location }) => ({
      name,
      set: value.measureValuesGroup![index].data[location],
    }));

    for (const { set } of labelSets) {
      Infos.writeLabels(set, this.type, []);
    }
    for (const { set } of measureSets) {
      Infos.writeMeasure(set, this.type, []);
    }

    for (const item of items) {
      const values: unknown = item && Object.hasOwn(item, 'infoValues') && (item.infoValues ?? []);
      if (!Array.isArray(values)) {
        continue;
      }
      const labels = labelSets.find(({ name }) => name === item.name);

      if (labels) {
        Infos.writeLabels(labels.set, this.type, ObjectUtils.clone(values));
        for (const { set } of measureSets) {
          join(set, (row, column) => values[labels.isOnFirstAxis ? column : row]);
        }
      } else {
        const measure = measureSets.find(({ name }) => name === item.name);
        if (measure) {
          join(measure.set, (row, column) => values[row]?.[column]);
        }
      }
    }
  },
};

function join(set: MeasureSet, infoAt: CellInfo): void {
  const infos = set.values.map((cells, row) => {
    const joined = cells.map((_cell, column) =>
      joinInfos(set.infos?.[row]?.[column], infoAt(row, column)),
    );
    return joined.some((info) => info !== undefined) ? joined : undefined;
  });
  Infos.writeMeasure(set, additionalData.type, infos);
}

/** Records are merged member by member, in a copy; any other value replaces the one before. */
function joinInfos(held: InfoRecord | null | undefined, added: unknown): unknown {
  const info = held?.[additionalData.type];
  return isPlainObject(info) && isPlainObject(added)
    ? ObjectUtils.extend(true, {}, info, added)
    : ObjectUtils.clone(added === undefined ? info : added);
}

/** The processors of the info entries that a classic cross table takes. */
const CrosstableHandler = new InfoRegistry(additionalData, customLabel);

export default CrosstableHandler;
