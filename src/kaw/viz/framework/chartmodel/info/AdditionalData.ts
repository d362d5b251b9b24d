/*
 * Spreads a list of named items over the label and measure sets of a cross table value, changing
 * those sets in place. The names are looked up in the sets that the meta names point to, and the
 * writing itself is left to `Infos`.
 */
import ObjectUtils from '../../common/util/ObjectUtils.ts';
import type {
  CrosstableValue,
  InfoEntry,
  LabelSet,
  MeasureSet,
  MetaName,
} from '../datasetTypes.ts';
import type { InfoListProcessor } from './InfoRegistry.ts';
import Infos from './Infos.ts';

/** Values for the labels of named dimensions and the cells of named measures, in place of all earlier. */
export class AdditionalData implements InfoListProcessor {
  readonly type = 'additionalData';

  process(
    entry: InfoEntry,
    value: CrosstableValue,
    dimensions: readonly MetaName[],
    measures: readonly MetaName[],
  ): void {
    // Cloned, so that the sets do not share objects with the entry.
    const items: unknown = entry.info === undefined ? [] : ObjectUtils.clone(entry.info);
    // An entry without `info`, or with something other than a list, leaves earlier values alone.
    // One whose `info` is present but undefined counts as an empty list and clears them.
    if (!Object.hasOwn(entry, 'info') || !Array.isArray(items)) {
      return;
    }
    const labelSets = dimensions.map(
      ({ index, location }) => value.analysisAxis![index].data[location],
    );
    const measureSets = measures.map(
      ({ index, location }) => value.measureValuesGroup![index].data[location],
    );

    // Every set is emptied first, so those that no item names do not keep old values.
    for (const set of labelSets) {
      Infos.writeLabels(set, this.type, []);
    }
    for (const set of measureSets) {
      Infos.writeMeasure(set, this.type, []);
    }
    for (const item of items.filter((candidate) => Array.isArray(candidate?.infoValues))) {
      const labels = labelSets.find(({ name }) => name === item.name);
      const measure = measureSets.find(({ name }) => name === item.name);

      // A dimension goes before a measure of the same name.
      if (labels) {
        this._writeLabels(labels, item.infoValues, value);
      } else if (measure) {
        this._writeMeasure(measure, item.infoValues);
      }
    }
  }

  protected _writeLabels(set: LabelSet, infos: unknown[], _value: CrosstableValue): void {
    Infos.writeLabels(set, this.type, infos);
  }

  protected _writeMeasure(set: MeasureSet, infos: unknown[]): void {
    Infos.writeMeasure(set, this.type, infos);
  }
}

export default AdditionalData;
