/** A target of the core, by the name that applications with this library know. */
import { declareClass } from '../../ui/base/declareClass.ts';
import { Target as CoreTarget } from '../../ui/core/routing/Target.ts';

export class Target extends CoreTarget {
  static {
    declareClass(this, 'kaw.m.routing.Target');
  }
}

export default Target;
