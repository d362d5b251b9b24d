/*
 * Declares the settings of the bubble chart from the shared marker properties and ten more, of
 * which drawingEffect and formatRules are the two not deprecated.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

/** Bubbles that lie by two measures, and have the size of others. */
export class Bubble extends BaseStructuredType {
  static {
    // The properties are spread into a new object, where a later entry replaces a shared one of
    // the same name. The parts are the shared markerParts object itself: a part added there
    // appears here as well, and one meant for bubbles alone needs a spread copy first.
    declareType(this, 'Bubble', {
      properties: {
        ...sharedMembers.markers,
        maxBubbleWidth: { type: 'float', defaultValue: 0, deprecated: true },
        minBubbleWidth: { type: 'float', defaultValue: 0, deprecated: true },
        maxBubbleHeight: { type: 'float', defaultValue: 0, deprecated: true },
        minBubbleHeight: { type: 'float', defaultValue: 0, deprecated: true },
        minMarkerSize: { type: 'float', defaultValue: 0, deprecated: true },
        timeBased: { type: 'boolean', defaultValue: false, deprecated: true },
        drawingEffect: { type: 'string', defaultValue: 'normal' },
        formatRules: { type: 'object[]' },
        showNegativeValues: { type: 'boolean', defaultValue: true, deprecated: true },
        markerSize: { type: 'int', defaultValue: 10, deprecated: true },
      },
      parts: sharedMembers.markerParts,
    });
  }

  constructor(...args: Arguments<Bubble>) {
    super(...args);
  }
}
export default Bubble;
