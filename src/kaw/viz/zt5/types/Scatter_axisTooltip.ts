/*
 * Declares the scatter chart's axis tooltip from the shared axisTooltip description, a separate
 * one from the tooltip description that bars, lines and heatmaps use.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

export class Scatter_axisTooltip extends BaseStructuredType {
  static {
    declareType(this, 'Scatter_axisTooltip', sharedMembers.axisTooltip);
  }

  constructor(...args: Arguments<Scatter_axisTooltip>) {
    super(...args);
  }
}
export default Scatter_axisTooltip;
