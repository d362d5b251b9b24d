/*
 * Declares its settings from the shared ranges description, the very object that Treemap passes
 * too, so an edit to that description reaches both types.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

/** Cells with the colour of their value. */
export class Heatmap extends BaseStructuredType {
  static {
    declareType(this, 'Heatmap', sharedMembers.ranges);
  }

  constructor(...args: Arguments<Heatmap>) {
    super(...args);
  }
}
export default Heatmap;
