import type { Arguments } from '../../../ui/base/declared.ts';
import { BaseStructuredType } from '../core/BaseStructuredType.ts';
import declareType from '../core/declareType.ts';

/** The room around and between the parts of a chart. */
export class RootContainer extends BaseStructuredType {
  static {
    declareType(this, 'RootContainer', {
      parts: {
        layout: {},
      },
    });
  }

  constructor(...args: Arguments<RootContainer>) {
    super(...args);
  }
}
export default RootContainer;
