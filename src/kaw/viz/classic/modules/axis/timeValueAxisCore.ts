/*
 * Sets up the continuous axis body for times: timeTicks supplies its ticks, and each call makes a
 * new body, so no two axes share one.
 */
import ValueAxisUtils from '../../../chart/components/util/ValueAxisUtils.ts';
import callable from '../callable.ts';
import ContinuousAxisBody from './ContinuousAxisBody.ts';
import type { ValueAxisCore } from './contract.ts';
import timeTicks from './timeTicks.ts';

/** Draws the body of an axis of times. */
function timeValueAxisCore(): ValueAxisCore {
  const kind = { ticks: timeTicks, thin: ValueAxisUtils.calculateLabelsToDrawHelper };
  return callable(new ContinuousAxisBody(kind));
}

export default timeValueAxisCore;
