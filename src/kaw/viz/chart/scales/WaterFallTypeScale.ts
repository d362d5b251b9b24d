import type { DimensionValue } from '../../framework/chartmodel/types.ts';
import DataUtils from '../../framework/common/util/DataUtils.ts';
import BaseScale from './BaseScale.ts';

export type WaterfallKind = 0 | 1 | 2;

const SUBTOTAL_KEY = /^subtotal\s*:\s*(\d+)\s*$/;

/** Tells the kinds of a waterfall's bars by their type values: "total", "subtotal:N", and all else for a change. */
export class WaterFallTypeScale extends BaseScale<DimensionValue, WaterfallKind> {
  static readonly CHANGE = 0;
  static readonly TOTAL = 1;
  static readonly SUBTOTAL = 2;

  constructor(domain: DimensionValue[]) {
    super(domain, domain.map(WaterFallTypeScale.kindOf));
    this._type = 'wtfType';
  }

  static kindOf(value: unknown): WaterfallKind {
    const key = keyOf(value);
    if (key === 'total') {
      return WaterFallTypeScale.TOTAL;
    }
    return SUBTOTAL_KEY.test(key) ? WaterFallTypeScale.SUBTOTAL : WaterFallTypeScale.CHANGE;
  }

  /** The number of bars that a subtotal spans; 0 for any other kind. */
  static childrenOf(value: unknown): number {
    return Number(SUBTOTAL_KEY.exec(keyOf(value))?.[1] ?? 0);
  }

  scale(value: unknown): WaterfallKind {
    return WaterFallTypeScale.kindOf(value);
  }

  childrenNum(value: unknown): number {
    return WaterFallTypeScale.childrenOf(value);
  }
}

function keyOf(value: unknown): string {
  return String(DataUtils.getDimensionValue(value as DimensionValue));
}

export default WaterFallTypeScale;
