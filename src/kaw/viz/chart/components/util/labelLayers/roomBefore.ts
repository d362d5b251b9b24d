import type { OtherSizes } from './types.ts';

/** The width before a lying axis, beneath the axis that stands there, into which labels may reach. */
function roomBefore(sizes: OtherSizes | null | undefined): number {
  return ((sizes?.valueAxis ?? sizes?.categoryAxis2)?.width ?? 0) + (sizes?.free?.width ?? 0);
}

export default roomBefore;
