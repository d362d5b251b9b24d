import type { Arguments } from '../../../ui/base/declared.ts';
import palettes from '../../resources/classicPalettes.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

/** Markers that lie by two measures. */
export class Scatter extends BaseStructuredType {
  static {
    declareType(this, 'Scatter', {
      properties: {
        colorPalette: { type: 'string[]', defaultValue: palettes.KAWColorSingleAxis },
        shapePalette: { type: 'string[]', defaultValue: sharedMembers.shapes },
        maxPriValue: { type: 'float', defaultValue: 0, deprecated: true },
        minPriValue: { type: 'float', defaultValue: 0, deprecated: true },
        maxSecValue: { type: 'float', defaultValue: 0, deprecated: true },
        minSecValue: { type: 'float', defaultValue: 0, deprecated: true },
        timeBased: { type: 'boolean', defaultValue: false, deprecated: true },
        drawingEffect: { type: 'enum', defaultValue: 'normal' },
        formatRules: { type: 'object[]' },
        showNegativeValues: { type: 'boolean', defaultValue: true, deprecated: true },
        markerSize: { type: 'int', defaultValue: 10 },
      },
      parts: {
        animation: {},
        axisTooltip: { deprecated: true },
        hoverline: { deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Scatter>) {
    super(...args);
  }
}
export default Scatter;
