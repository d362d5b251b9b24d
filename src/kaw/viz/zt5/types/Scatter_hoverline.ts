/*
 * Declares the scatter chart's hoverline settings from the shared visibility description;
 * Line_hoverline passes the same object, so the two change together.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Scatter_hoverline extends BaseStructuredType {
  static {
    declareType(this, 'Scatter_hoverline', sharedMembers.visibility);
  }

  constructor(...args: Arguments<Scatter_hoverline>) {
    super(...args);
  }
}
export default Scatter_hoverline;
