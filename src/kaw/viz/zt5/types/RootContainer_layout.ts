/*
 * Declares the space around and between a chart's parts, with one padding for the whole and one
 * for each side.
 */
import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

export class RootContainer_layout extends BaseStructuredType {
  static {
    // Only the general padding names a default, 24; the four sides name none, so code that reads a
    // side can't take 24 from this declaration.
    declareType(this, 'RootContainer_layout', {
      properties: {
        adjustPolicy: { type: 'string', deprecated: true },
        padding: { type: 'int', defaultValue: 24 },
        paddingTop: { type: 'int' },
        paddingLeft: { type: 'int' },
        paddingRight: { type: 'int' },
        paddingBottom: { type: 'int' },
        vgap: { type: 'int', defaultValue: 8, deprecated: true },
        hgap: { type: 'int', defaultValue: 8, deprecated: true },
        hideAxisTitleFirst: { type: 'boolean', defaultValue: true, deprecated: true },
      },
    });
  }

  constructor(...args: Arguments<RootContainer_layout>) {
    super(...args);
  }
}
export default RootContainer_layout;
