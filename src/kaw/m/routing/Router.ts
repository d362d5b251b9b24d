/** The core's router under the name that applications with this library give in their manifests. */
import { declareClass } from '../../ui/base/declareClass.ts';
import { Router as CoreRouter } from '../../ui/core/routing/Router.ts';

export class Router extends CoreRouter {
  static {
    declareClass(this, 'kaw.m.routing.Router');
  }
}

export default Router;
