/*
 * Sets up the same continuous body for numbers, with valueTicks as its source of ticks and a
 * different function for thinning than time axes use.
 */
import ValueAxisUtils from '../../../chart/components/util/ValueAxisUtils.ts';
import callable from '../callable.ts';
import ContinuousAxisBody from './ContinuousAxisBody.ts';
import type { ValueAxisCore } from './contract.ts';
import valueTicks from './valueTicks.ts';

/** Draws the body of an axis of values. */
function valueAxisCore(): ValueAxisCore {
  const kind = { ticks: valueTicks, thin: ValueAxisUtils.calculateLabelsToDraw };
  return callable(new ContinuousAxisBody(kind));
}

export default valueAxisCore;
