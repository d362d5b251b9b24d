/*
 * Declares where the legends go, to the right by default; the deprecated priority starts at 1
 * here, while the one in Title_layout starts at 0.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Legend_layout extends BaseStructuredType {
  static {
    declareType(this, 'Legend_layout', {
      properties: {
        position: { type: 'enum', defaultValue: 'right' },
        priority: { type: 'int', defaultValue: 1, deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Legend_layout>) {
    super(...args);
  }
}
export default Legend_layout;
