/*
 * Declares the line chart's hoverline settings from the shared visibility description, the same
 * object that Scatter_hoverline and the two border types pass.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Line_hoverline extends BaseStructuredType {
  static {
    declareType(this, 'Line_hoverline', sharedMembers.visibility);
  }

  constructor(...args: Arguments<Line_hoverline>) {
    super(...args);
  }
}
export default Line_hoverline;
