/*
 * Declares the settings of a chart axis: a few properties for the axis as a whole, and parts for
 * its title, lines, ticks, labels and scale, which have types of their own.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

/** One axis with its title, labels and lines. */
export class Axis extends BaseStructuredType {
  static {
    // Of the properties, visible, color and maxSizeRatio are current; the other four are
    // deprecated, as are the parts indicator and layoutInfo. New settings for one piece of the
    // axis belong in the type of that part.
    declareType(this, 'Axis', {
      properties: {
        type: { type: 'string', defaultValue: 'value', deprecated: true },
        position: { type: 'string', defaultValue: 'left', deprecated: true },
        visible: { type: 'boolean', defaultValue: true },
        color: { type: 'string', defaultValue: '#8c8c8c' },
        isIndependentMode: { type: 'boolean', defaultValue: false, deprecated: true },
        hideTitleFirst: { type: 'boolean', defaultValue: true, deprecated: true },
        maxSizeRatio: { type: 'float', defaultValue: 0.25 },
      },
      parts: {
        title: {},
        gridline: {},
        axisline: {},
        axisTick: {},
        label: {},
        scale: {},
        indicator: { deprecated: true },
        layoutInfo: { deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Axis>) {
    super(...args);
  }
}
export default Axis;
