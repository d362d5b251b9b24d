/*
 * Declares where the title goes; the position is 'right' by default, as in Legend_layout, but the
 * deprecated priority starts at 0 instead of 1.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Title_layout extends BaseStructuredType {
  static {
    declareType(this, 'Title_layout', {
      properties: {
        position: { type: 'string', defaultValue: 'right' },
        priority: { type: 'int', defaultValue: 0, deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Title_layout>) {
    super(...args);
  }
}
export default Title_layout;
