/*
 * Declares the settings of the bullet chart: its colour lists, the drawing effect and a deprecated
 * tooltip part. It lists its properties in full and does not take the shared series members, so
 * changes to those do not reach it.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import palettes from '../../resources/classicPalettes.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

/** Bars with their targets. */
export class Bullet extends BaseStructuredType {
  static {
    // In colorPalette two fixed colours take the place of the first two of KAWColorSingleAxis, and
    // slice(2) keeps the rest from the third on: a list a, b, c would give #2479BC, #d6d6d6, c.
    // The result is a new list, while the two dual axis palettes are passed as the shared arrays
    // themselves.
    declareType(this, 'Bullet', {
      properties: {
        orientation: { type: 'enum', defaultValue: 'vertical', deprecated: true },
        colorPalette: {
          type: 'string[]',
          defaultValue: ['#2479BC', '#d6d6d6', ...palettes.KAWColorSingleAxis.slice(2)],
        },
        primaryValuesColorPalette: {
          type: 'string[]',
          defaultValue: palettes.KAWColorDualAxis1,
          deprecated: true,
        },
        secondaryValuesColorPalette: {
          type: 'string[]',
          defaultValue: palettes.KAWColorDualAxis2,
          deprecated: true,
        },
        drawingEffect: { type: 'enum', defaultValue: 'normal' },
        isRoundCorner: { type: 'boolean', defaultValue: false, deprecated: true },
        referenceValuesColorPalette: {
          type: 'string[]',
          defaultValue: ['#FCDCDA', '#FEECDA', '#DDF3E4'],
        },
      },
      parts: {
        toolTip: { deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Bullet>) {
    super(...args);
  }
}
export default Bullet;
