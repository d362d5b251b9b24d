/*
 * Declares the settings of a single legend, visible by default but neither hierarchical nor
 * scrollable; its title is a part with a type of its own, Common_title.
 */
import type { Arguments } from '../../../../ui/base/declared.ts';
import { BaseStructuredType } from '../../core/BaseStructuredType.ts';
import declareType from '../../core/declareType.ts';

/** One legend: what it explains is up to the chart type. */
export class Common extends BaseStructuredType {
  static {
    // The position here is marked as deprecated, while the one in Legend_layout isn't; both are
    // 'right' by default, in two separate declarations.
    declareType(this, 'legend.Common', {
      properties: {
        visible: { type: 'boolean', defaultValue: true },
        formatString: { type: 'string', defaultValue: null, deprecated: true },
        isHierarchical: { type: 'boolean', defaultValue: false },
        isScrollable: { type: 'boolean', defaultValue: false },
        position: { type: 'enum', defaultValue: 'right', deprecated: true },
        type: { type: 'enum', defaultValue: 'ColorLegend', deprecated: true },
        alignment: { type: 'enum', defaultValue: 'start', deprecated: true },
        drawingEffect: { type: 'enum', defaultValue: 'normal' },
      },
      parts: {
        title: {},
      },
    });
  }

  constructor(...args: Arguments<Common>) {
    super(...args);
  }
}
export default Common;
