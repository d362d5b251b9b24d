import deepEqual from '../../../base/util/deepEqual.ts';
import type { DimensionValue } from '../../framework/chartmodel/types.ts';
import { BaseScale } from './BaseScale.ts';

/** Tells which data frame belongs to a member of the frame feed. */
export class FrameScale extends BaseScale<DimensionValue, number> {
  constructor(domain: DimensionValue[], range: number[]) {
    super(domain, range);
    this._type = 'frame';
  }

  /** What is no member stands for the first frame. */
  scale(value: unknown): number {
    const index = this._domain.findIndex((member) => deepEqual(member, value));
    return index < 0 ? 0 : this._range[index % this._range.length];
  }
}

export default FrameScale;
