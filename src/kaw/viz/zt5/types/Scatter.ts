/*
 * Declares the scatter chart's settings from the shared marker properties and its own, such as a
 * marker size of 10 by default.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';
import sharedMembers from '../core/sharedMembers.ts';

/** Markers that lie by two measures. */
export class Scatter extends BaseStructuredType {
  static {
    // The spread copies the shared properties into a new object, but parts is the shared object
    // itself, so changing it in place would reach its other users.
    declareType(this, 'Scatter', {
      properties: {
        ...sharedMembers.markers,
        timeBased: { type: 'boolean', defaultValue: false, deprecated: true },
        drawingEffect: { type: 'enum', defaultValue: 'normal' },
        formatRules: { type: 'object[]' },
        showNegativeValues: { type: 'boolean', defaultValue: true, deprecated: true },
        markerSize: { type: 'int', defaultValue: 10 },
      },
      parts: sharedMembers.markerParts,
    });
  }

  constructor(...args: Arguments<Scatter>) {
    super(...args);
  }
}
export default Scatter;
