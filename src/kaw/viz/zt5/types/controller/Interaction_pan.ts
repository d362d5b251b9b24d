/*
 * Declares how a chart can be panned, by default enabled and in both orientations; the part that
 * Interaction names for this is itself marked as deprecated.
 */
import type { Arguments } from '../../../../ui/base/declared.ts';
import { BaseStructuredType } from '../../core/BaseStructuredType.ts';
import declareType from '../../core/declareType.ts';

export class Interaction_pan extends BaseStructuredType {
  static {
    declareType(this, 'controller.Interaction_pan', {
      properties: {
        enable: { type: 'boolean', defaultValue: true },
        orientation: { type: 'enum', defaultValue: 'both', deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Interaction_pan>) {
    super(...args);
  }
}
export default Interaction_pan;
