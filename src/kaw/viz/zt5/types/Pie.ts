/*
 * Declares the settings for pies and donuts, one type for both: isDonut, false by default, tells
 * them apart. It spells out its properties instead of spreading the shared series ones.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import palettes from '../../resources/classicPalettes.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

/** The sectors of a pie or a donut. */
export class Pie extends BaseStructuredType {
  static {
    // The default palette is the array of the palettes module itself, not a copy made here, so it
    // must not be changed in place.
    declareType(this, 'Pie', {
      properties: {
        colorPalette: { type: 'string[]', defaultValue: palettes.KAWColorSingleAxis },
        isDonut: { type: 'boolean', defaultValue: false },
        isGeoPie: { type: 'boolean', defaultValue: false, deprecated: true },
        valign: { type: 'enum', defaultValue: 'top', deprecated: true },
        drawingEffect: { type: 'enum', defaultValue: 'normal' },
        formatRules: { type: 'object[]' },
        plotScale: { type: 'float', defaultValue: 1, deprecated: true },
      },
      parts: {
        animation: {},
        toolTip: { deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Pie>) {
    super(...args);
  }
}
export default Pie;
