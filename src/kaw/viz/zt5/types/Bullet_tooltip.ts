/*
 * Declares the tooltip of bullet charts from the shared tooltip members; the part toolTip that
 * Bullet lists for it is deprecated.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Bullet_tooltip extends BaseStructuredType {
  static {
    declareType(this, 'Bullet_tooltip', sharedMembers.tooltip);
  }

  constructor(...args: Arguments<Bullet_tooltip>) {
    super(...args);
  }
}
export default Bullet_tooltip;
