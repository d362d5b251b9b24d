/*
 * Declares the colour of the line that separates parts of a tooltip, as a bottom border, by
 * default a grey darker than the tooltip's own border.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class Tooltip_separationLine extends BaseStructuredType {
  static {
    declareType(this, 'Tooltip_separationLine', {
      properties: {
        borderBottomColor: { type: 'string', defaultValue: '#a7a9ac' },
      },
    });
  }

  constructor(...args: Arguments<Tooltip_separationLine>) {
    super(...args);
  }
}
export default Tooltip_separationLine;
