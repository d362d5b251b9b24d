/*
 * Declares the settings of the bar chart: the shared series properties, some deprecated ones for
 * corners and image fills, the format rules, and parts for tooltip and animation.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import palettes from '../../resources/classicPalettes.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

/** Lying bars. */
export class Bar extends BaseStructuredType {
  static {
    // The default of imagePalette is a list with the one entry palettes.BAR_IMAGE, read once when
    // the class is defined.
    declareType(this, 'Bar', {
      properties: {
        ...sharedMembers.series,
        isRoundCorner: { type: 'boolean', defaultValue: false, deprecated: true },
        imageFill: { type: 'boolean', defaultValue: false, deprecated: true },
        imagePalette: { type: 'string[]', defaultValue: [palettes.BAR_IMAGE], deprecated: true },
        formatRules: { type: 'object[]' },
      },
      parts: {
        toolTip: { deprecated: true },
        animation: {},
      },
    });
  }

  constructor(...args: Arguments<Bar>) {
    super(...args);
  }
}
export default Bar;
