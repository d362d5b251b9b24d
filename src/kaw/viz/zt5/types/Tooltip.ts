/*
 * Declares the tooltip's general settings, while its colours belong to the types of its parts,
 * such as Tooltip_background. Of those parts, background is the one that isn't marked as
 * deprecated.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

/** What shows for the data point under the pointer. */
export class Tooltip extends BaseStructuredType {
  static {
    // Both render settings and formatString name null as their default, so code that reads them
    // has to expect null until something sets them.
    declareType(this, 'Tooltip', {
      properties: {
        preRender: { type: 'any', defaultValue: null },
        postRender: { type: 'any', defaultValue: null },
        visible: { type: 'boolean', defaultValue: true },
        drawingEffect: { type: 'enum', defaultValue: 'normal', deprecated: true },
        formatString: { type: 'any[]', defaultValue: null },
        layinChart: { type: 'boolean', defaultValue: true },
      },
      parts: {
        background: {},
        footerLabel: { deprecated: true },
        separationLine: { deprecated: true },
        bodyDimensionLabel: { deprecated: true },
        bodyDimensionValue: { deprecated: true },
        bodyMeasureLabel: { deprecated: true },
        bodyMeasureValue: { deprecated: true },
        closeButton: { deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Tooltip>) {
    super(...args);
  }
}
export default Tooltip;
