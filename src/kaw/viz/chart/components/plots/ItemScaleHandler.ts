import type { SeriesItem } from '../../../framework/chartmodel/types.ts';
import BarWidthUtils, { type BarOptions } from './BarWidthUtils.ts';

/** Divides the band of a category among the series. */

/** In shares of the band. */
export type Slot = readonly [start: number, end: number];

export interface ItemOptions extends BarOptions {
  /** Each series fills the whole band. */
  isMekkoCategoryAxis?: boolean;
  /** The ids of the value axes that get a slot each. */
  valueAxis?: readonly string[];
}

export type { SharedSlot as ItemHandler };

/** All series have the same slot. */
class SharedSlot {
  protected _options: ItemOptions;
  protected _slots: Slot[] = [];

  constructor(options: ItemOptions) {
    this._options = { ...options };
  }

  /** Counts from the next `init` on. */
  updateOptions(options: ItemOptions): void {
    Object.assign(this._options, options);
  }

  init(_count: number): void {
    this._slots = barSlots(1, { barSpacing: 1, ...this._options });
  }

  get(_seriesIndex: number, _rawData?: SeriesItem): Slot | undefined {
    return this._slots[0];
  }
}

/** Each series has a slot of its own. */
class BarItemScaleHandler extends SharedSlot {
  override init(count: number): void {
    if (this._options.isMekkoCategoryAxis) {
      this._slots = Array.from({ length: count }, () => [0, 1]);
    } else {
      this._slots = barSlots(count, this._options.forBar ? this._options : {});
    }
  }

  override get(seriesIndex: number): Slot | undefined {
    return this._slots[seriesIndex];
  }
}

/** The series of each value axis share a slot. */
class ValueAxisItemScaleHandler extends SharedSlot {
  override init(): void {
    this._slots = barSlots(this._options.valueAxis!.length, this._options);
  }

  override get(_seriesIndex: number, rawData: SeriesItem = {}): Slot | undefined {
    return this._slots[this._options.valueAxis!.findIndex((axis) => axis in rawData)];
  }
}

const ItemScaleHandler = {
  get(forBar: boolean, options?: ItemOptions): SharedSlot {
    if (forBar || options?.isMekkoCategoryAxis) {
      return new BarItemScaleHandler(options ?? { forBar });
    }
    return options?.valueAxis
      ? new ValueAxisItemScaleHandler(options)
      : new SharedSlot(options ?? {});
  },
};

function barSlots(count: number, options: BarOptions): Slot[] {
  const { barWidth, gap, itemWidth } = BarWidthUtils.getBarInfo(count, options);
  return Array.from({ length: count }, (_, index) => {
    const start = gap + index * itemWidth;
    return [start, start + barWidth];
  });
}

export default ItemScaleHandler;
