import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type {
  CrosstableValue,
  LabelSet,
  MeasureSet,
} from '../../../framework/chartmodel/datasetTypes.ts';
import AdditionalData from '../../../framework/chartmodel/info/AdditionalData.ts';
import customLabel from '../../../framework/chartmodel/info/customLabel.ts';
import InfoRegistry from '../../../framework/chartmodel/info/InfoRegistry.ts';
import Infos from '../../../framework/chartmodel/info/Infos.ts';
import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';

/** The values of labels also go to all cells of their member, where they join what is there. */
class SpreadData extends AdditionalData {
  protected override _writeLabels(set: LabelSet, infos: unknown[], value: CrosstableValue): void {
    const isOnRows = value.analysisAxis?.some(
      ({ index, data }) => index === 2 && data.includes(set),
    );

    super._writeLabels(set, infos, value);
    for (const measure of Infos.measureSets(value)) {
      const cells = measure.values.map((row, second) =>
        row.map((_cell, first) => infos[isOnRows ? second : first]),
      );
      this._writeMeasure(measure, cells);
    }
  }

  protected override _writeMeasure(set: MeasureSet, infos: unknown[][]): void {
    const joined = set.values.map((cells, row) => {
      const held = set.infos?.[row];
      const added = Array.isArray(infos[row]) ? infos[row] : [];

      return held || added.some((info) => info !== undefined)
        ? cells.map((_cell, column) => join(held?.[column]?.[this.type], added[column]))
        : undefined;
    });
    super._writeMeasure(set, joined);
  }
}

/** Records are merged member by member, in a copy; any other value but null replaces the one before. */
function join(held: unknown, added: unknown): unknown {
  return isPlainObject(held) && isPlainObject(added)
    ? ObjectUtils.extend(true, {}, held, added)
    : ObjectUtils.clone(added ?? held ?? added);
}

/** The processors of the info entries that a classic cross table takes. */
const CrosstableHandler = new InfoRegistry(new SpreadData(), customLabel);

export default CrosstableHandler;
