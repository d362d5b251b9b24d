/*
 * Declares what a chart does with mouse, touch and lasso input. Most of it is marked as
 * deprecated: decorations and the selectability part are what isn't, and the details of selecting
 * are settings of Interaction_selectability.
 */
import type { Arguments } from '../../../../ui/base/declared.ts';
import { BaseStructuredType } from '../../core/BaseStructuredType.ts';
import declareType from '../../core/declareType.ts';

/** What the user can do with a chart. */
export class Interaction extends BaseStructuredType {
  static {
    // The declared name has the prefix 'controller.', which the class name lacks, so renaming the
    // class doesn't rename the type. The event list is one array, made when this block runs;
    // decorations, triggers and handlers name no default.
    declareType(this, 'controller.Interaction', {
      properties: {
        supportedEventNames: {
          type: 'string[]',
          defaultValue: [
            'mouseup',
            'mousedown',
            'mousemove',
            'mouseout',
            'mouseover',
            'touchstart',
          ],
          deprecated: true,
        },
        enableMouseMove: { type: 'boolean', defaultValue: true, deprecated: true },
        enableMouseOver: { type: 'boolean', defaultValue: true, deprecated: true },
        enableMouseOut: { type: 'boolean', defaultValue: true, deprecated: true },
        supportLassoEvent: { type: 'boolean', defaultValue: true, deprecated: true },
        holdSelection: { type: 'boolean', defaultValue: false, deprecated: true },
        preserveSelectionWhenDragging: { type: 'boolean', defaultValue: false, deprecated: true },
        decorations: { type: 'any' },
        triggers: { type: 'any', deprecated: true },
        handlers: { type: 'any', deprecated: true },
      },
      parts: {
        selectability: {},
        pan: { deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Interaction>) {
    super(...args);
  }
}
export default Interaction;
