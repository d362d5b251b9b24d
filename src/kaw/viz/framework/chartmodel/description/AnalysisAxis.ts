/*
 * Turns plain label sets into dimension objects and keeps them in the order given. Building them
 * compares nothing, so dimensions of unequal length are found only when `validate` is called,
 * which also answers the length they share.
 */
import refuse from '../../common/util/refuse.ts';
import type { LabelSet } from '../datasetTypes.ts';
import DimensionLabels from './DimensionLabels.ts';

/** The dimensions that are stacked on one axis of a cross table, outermost first. */
export class AnalysisAxis {
  private _dimensions: DimensionLabels[] = [];

  constructor(sets: readonly LabelSet[]) {
    this.init(sets);
  }

  init(sets: readonly LabelSet[] = []): void {
    this._dimensions = sets.map(({ name, type, values, isFake, infos }) => {
      const dimension = new DimensionLabels(name, type || 'Dimension', values);
      dimension.fake(Boolean(isFake));
      dimension.infos(infos);
      return dimension;
    });
  }

  getType(): 'analysisAxis' {
    return 'analysisAxis';
  }

  getDimensionLabels(): DimensionLabels[] {
    return this._dimensions;
  }

  hasFakeData(): boolean {
    return this._dimensions.some((dimension) => dimension.fake());
  }

  /** Answers the number of positions; refuses dimensions that do not agree on it. */
  validate(): number {
    // The first dimension sets the size for the others, so an axis without dimensions has none to
    // give and is refused.
    const size = this._dimensions[0]?.getValues().length ?? refuse('IDS_ERROR_DIMENSION_NOT_ZERO');

    for (const dimension of this._dimensions) {
      if (dimension.getValues().length !== size) {
        refuse('IDS_ERROR_DIMENSION_WRONG_LABELS_COUNT', dimension.getId());
      }
      // Side data is optional, and absent data passes by counting as `size`. With 3 labels, a list
      // of 2 infos is refused.
      if ((dimension.infos()?.length ?? size) !== size) {
        refuse('IDS_ERROR_DIMENSION_WRONG_COUNT', dimension.getId());
      }
    }
    return size;
  }
}

export default AnalysisAxis;
