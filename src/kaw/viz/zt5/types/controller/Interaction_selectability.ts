/*
 * Declares how data points get selected: axis labels, the legend, the lasso and the plot each have
 * a switch of their own, on by default.
 */
import type { Arguments } from '../../../../ui/base/declared.ts';
import { BaseStructuredType } from '../../core/BaseStructuredType.ts';
import declareType from '../../core/declareType.ts';

/** What selects data points, and how many. */
export class Interaction_selectability extends BaseStructuredType {
  static {
    // The switches are separate properties, so turning off the lasso, for example, leaves the
    // default of legendSelection at true; mode is 'inclusive' unless set.
    declareType(this, 'controller.Interaction_selectability', {
      properties: {
        mode: { type: 'enum', defaultValue: 'inclusive' },
        axisLabelSelection: { type: 'boolean', defaultValue: true },
        legendSelection: { type: 'boolean', defaultValue: true },
        plotLassoSelection: { type: 'boolean', defaultValue: true },
        plotStdSelection: { type: 'boolean', defaultValue: true },
        lassoWithCtrlKey: { type: 'boolean', defaultValue: false, deprecated: true },
        dataPointsCacheable: { type: 'boolean', defaultValue: true, deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Interaction_selectability>) {
    super(...args);
  }
}
export default Interaction_selectability;
