import refuse from '../../common/util/refuse.ts';
import type { MeasureSet } from '../datasetTypes.ts';
import MeasureValues from './MeasureValues.ts';

/** The numbers of positions on the first and on the second axis. */
export type AxisSizes = [number, number];

/** The measures of a cross table that go to one feed. */
export class MeasureValuesGroup {
  private _measures: MeasureValues[] = [];

  constructor(sets: readonly MeasureSet[]) {
    this.init(sets);
  }

  init(sets: readonly MeasureSet[] = []): void {
    this._measures = sets.map(({ name, values, isFake, infos }) => {
      const measure = new MeasureValues(name, values);
      measure.fake(Boolean(isFake));
      measure.infos(infos);
      return measure;
    });
  }

  getType(): 'measureValuesGroup' {
    return 'measureValuesGroup';
  }

  getMeasureValues(): MeasureValues[] {
    return this._measures;
  }

  hasFakeData(): boolean {
    return this._measures.some((measure) => measure.fake());
  }

  /** Refuses measures of other sizes. Without sizes it is one row as long as the first measure's. */
  validate(sizes: AxisSizes = [this._measures[0]?.getValues()[0]?.length ?? 1, 1]): AxisSizes {
    const [columns, rows] = sizes;

    for (const measure of this._measures) {
      if (measure.getValues().length !== rows) {
        refuse('IDS_ERROR_WRONG_VALUES_COUNT_IN_AA2', measure.getId(), rows);
      }
      if (measure.getValues().some((row) => row.length !== columns)) {
        refuse('IDS_ERROR_WRONG_VALUES_COUNT_IN_AA1', measure.getId(), columns);
      }
    }
    return sizes;
  }
}

export default MeasureValuesGroup;
