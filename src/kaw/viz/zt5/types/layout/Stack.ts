import type { Arguments } from '../../../../ui/base/declared.ts';
import { BaseStructuredType } from '../../core/BaseStructuredType.ts';
import declareType from '../../core/declareType.ts';

/** For parts that follow each other; it has nothing to set. */
export class Stack extends BaseStructuredType {
  static {
    declareType(this, 'layout.Stack');
  }

  constructor(...args: Arguments<Stack>) {
    super(...args);
  }
}
export default Stack;
