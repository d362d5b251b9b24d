import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

/** Rectangles with the size and the colour of their values. */
export class Treemap extends BaseStructuredType {
  static {
    declareType(this, 'Treemap', sharedMembers.ranges);
  }

  constructor(...args: Arguments<Treemap>) {
    super(...args);
  }
}
export default Treemap;
