/*
 * Turns a value into the start and end shares of its segment as the parent does, but pins to the
 * start or finish of the range whatever falls outside the limits from limitsOf.
 */
import type ValueScale from '../../../scales/ValueScale.ts';
import type { ScaleRequest } from './AxisHandler.ts';
import ValueHandler from './ValueHandler.ts';

/** Keeps segments within the domain: a value beyond it lies on the nearer edge, without extent. */
export class ClampedValueHandler extends ValueHandler {
  protected override _sharesOf(scale: ValueScale, value: unknown, request: ScaleRequest): number[] {
    const [low, high] = limitsOf(scale);
    const [start, finish] = scale.getRange();
    const edgeOf = (level: number) => (level < low ? start : level > high ? finish : undefined);
    const [base, end] = this._segmentOf(Number(value), request);

    return [edgeOf(Number(value)) ?? scale.scale(base), edgeOf(end) ?? scale.scale(end)];
  }
}

function limitsOf(scale: ValueScale): number[] {
  const automatic = scale.getAutoDomain();
  const [low, high] = scale
    .getDomainFixed()
    .map((isFixed, end) => (isFixed ? scale.getDomain() : automatic)[end]);
  // An automatic domain of [0, 100] with only its minimum fixed, at 120, gives [120, 100]; such
  // crossed limits yield to the automatic ones.
  return low < high ? [low, high] : automatic;
}

export default ClampedValueHandler;
