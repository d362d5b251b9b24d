import type { Arguments } from '../../../../ui/base/declared.ts';
import { BaseStructuredType } from '../../core/BaseStructuredType.ts';
import declareType from '../../core/declareType.ts';

/** For parts along the chart's edges; it has nothing to set. */
export class Dock extends BaseStructuredType {
  static {
    declareType(this, 'layout.Dock');
  }

  constructor(...args: Arguments<Dock>) {
    super(...args);
  }
}
export default Dock;
