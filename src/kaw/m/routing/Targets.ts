/** The core's targets under the name that applications with this library give in their manifests. */
import { declareClass } from '../../ui/base/declareClass.ts';
import { Targets as CoreTargets } from '../../ui/core/routing/Targets.ts';

export class Targets extends CoreTargets {
  static {
    declareClass(this, 'kaw.m.routing.Targets');
  }
}

export default Targets;
