/*
 * Declares the settings of a chart's title, which by default is centred, not visible and has null
 * as its text, so code that reads the text has to expect null.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

/** The title of a chart. */
export class Title extends BaseStructuredType {
  static {
    declareType(this, 'Title', {
      properties: {
        visible: { type: 'boolean', defaultValue: false },
        text: { type: 'string', defaultValue: null },
        alignment: { type: 'enum', defaultValue: 'center' },
      },
      parts: {
        layout: { deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<Title>) {
    super(...args);
  }
}
export default Title;
