import refuse from '../../common/util/refuse.ts';
import AnalysisAxis from '../description/AnalysisAxis.ts';
import type DimensionLabels from '../description/DimensionLabels.ts';
import type MeasureValues from '../description/MeasureValues.ts';
import MeasureValuesGroup from '../description/MeasureValuesGroup.ts';

/** A feed as the feeding of a cross table knows it. A limit that is absent is not checked. */
export interface CrosstableFeedDefinition {
  id: string;
  name?: string;
  description?: string;
  /** "Dimension" or "Measure". */
  type: string;
  min?: number;
  max?: number;
  /** The axis or the group, from 1, that it takes unless told otherwise. */
  aaIndex?: number;
  mgIndex?: number;
  /** Negative when it does not take the measure names. */
  acceptMND?: number;
  maxStackedDims?: number;
  minStackedDims?: number;
  /** False when the names of its measures do not stand among the measure names. */
  isNamed?: boolean;
}

/** Labels alone stand for the measure names. */
export type FedItem = AnalysisAxis | MeasureValuesGroup | DimensionLabels;

/** One feed with the parts of a cross table that it has been given. */
export class Feed {
  readonly definition: CrosstableFeedDefinition;
  readonly items: FedItem[] = [];

  constructor(definition: CrosstableFeedDefinition) {
    const { id, type, aaIndex = 1, mgIndex = 1 } = definition;

    if (type !== 'Dimension' && type !== 'Measure') {
      refuse('IDS_ERROR_WRONG_FEED_TYPE_IN_DEFINTION', id);
    }
    if (type === 'Dimension' && aaIndex <= 0) {
      refuse('IDS_ERROR_WRONG_AXIS_INDEX', id);
    }
    if (type === 'Measure' && mgIndex <= 0) {
      refuse('IDS_ERROR_WRONG_MEASURE_AXIS_INDEX', id);
    }
    this.definition = definition;
  }

  feedId(): string {
    return this.definition.id;
  }

  type(): string {
    return this.definition.type;
  }

  min(): number | undefined {
    return this.definition.min;
  }

  max(): number | undefined {
    return this.definition.max;
  }

  acceptMND(): number | undefined {
    return this.definition.acceptMND;
  }

  minStackedDims(): number | undefined {
    return this.definition.minStackedDims;
  }

  maxStackedDims(): number | undefined {
    return this.definition.maxStackedDims;
  }

  getIndex(): number | undefined {
    return this.type() === 'Dimension' ? this.definition.aaIndex : this.definition.mgIndex;
  }

  data(): readonly FedItem[] {
    return this.items;
  }

  getDataCount(): number {
    return this.items.length;
  }

  hasFeeded(): boolean {
    return this.items.length > 0;
  }

  /** Whether it shows the measure names. */
  hasMNDFeeded(): boolean {
    return this.items.some((item) => item.getType() === 'measureNamesDimension');
  }

  getMeasureValues(): MeasureValues[] {
    return this.items.flatMap((item) =>
      item instanceof MeasureValuesGroup ? item.getMeasureValues() : [],
    );
  }

  /** Refuses an axis with too few or too many dimensions and, with `checkRoom`, an item too many. */
  addData(item: FedItem, checkRoom?: boolean): void {
    const { id, max = Infinity, minStackedDims = 0, maxStackedDims = Infinity } = this.definition;

    if (item instanceof AnalysisAxis) {
      const { length } = item.getDimensionLabels();
      if (length < minStackedDims || length > maxStackedDims) {
        refuse('IDS_ERROR_INVALID_FEEDING', id);
      }
    }
    if (checkRoom && this.items.length >= max) {
      refuse('IDS_ERROR_FEED_NOT_ACCEPT_DATA', id);
    }
    this.items.push(item);
  }

  checkValid(): void {
    const { id, min = 0, max = Infinity } = this.definition;
    // a feed that needs several measures can have them in one group
    const count = Math.max(this.items.length, this.getMeasureValues().length);

    if (count < min || this.items.length > max) {
      refuse('IDS_ERROR_NOT_MEET_NUMBER_OF_FEED', id);
    }
  }
}

export default Feed;
