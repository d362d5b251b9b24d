/*
 * Declares the markers on a line, by default visible circles of size 6; the deprecated number is
 * the one property here that names no default, so none can be read from this declaration.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Line_marker extends BaseStructuredType {
  static {
    declareType(this, 'Line_marker', {
      properties: {
        visible: { type: 'boolean', defaultValue: true },
        shape: { type: 'enum', defaultValue: 'circle' },
        size: { type: 'int', defaultValue: 6 },
        number: { type: 'int', deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Line_marker>) {
    super(...args);
  }
}
export default Line_marker;
