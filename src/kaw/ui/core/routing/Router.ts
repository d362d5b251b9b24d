/**
 * Shows the targets of the first route whose pattern fits the hash. In a pattern, as "orders/{id}",
 * braces stand for one segment.
 */
import Log from '../../../base/Log.ts';
import escapeRegExp from '../../../base/strings/escapeRegExp.ts';
import { declareClass } from '../../base/declareClass.ts';
import { EventProvider } from '../../base/EventProvider.ts';
import type { UIComponent } from '../UIComponent.ts';
import { HashChanger } from './HashChanger.ts';
import { type Target, Targets } from './Targets.ts';
import { Views } from './Views.ts';

export interface Route {
  name?: string;
  pattern?: string;
  target?: string | string[];
}

const PARAMETER = /\{(\w+)\}/g;

export class Router extends EventProvider {
  static {
    declareClass(this, 'kaw.ui.core.routing.Router');
  }

  readonly oHashChanger: HashChanger;
  readonly _routes: Route[];
  readonly _targets: Targets;
  _isInitialized = false;

  constructor(
    routes: Route[] | Record<string, Route>,
    config: Target,
    owner: UIComponent,
    targets?: Record<string, Target>,
    hashChanger = new HashChanger(),
  ) {
    super();
    this._routes = Object.entries(routes).map(([name, route]) => ({ name, ...route }));
    this._targets = new Targets({ targets, config, views: new Views(owner) });
    this.oHashChanger = hashChanger;
  }

  /** Follows the hash from now on, beginning with the current one. */
  initialize(): this {
    if (!this._isInitialized) {
      this._isInitialized = true;
      this.oHashChanger.attachEvent('hashChanged', this._follow, this);
      this._follow();
    }
    return this;
  }

  stop(): this {
    this._isInitialized = false;
    this.oHashChanger.detachEvent('hashChanged', this._follow, this);
    return this;
  }

  isInitialized(): boolean {
    return this._isInitialized;
  }

  /** "routeMatched" tells `name` and `arguments` once the targets are shown. */
  navTo(name: string, parameters: Record<string, string | number> = {}): this {
    const pattern = this._routes.find((route) => route.name === name)?.pattern;
    if (pattern === undefined) {
      Log.warning(`Route with name ${name} does not exist`);
    } else {
      const fill = (_: string, key: string) => encodeURIComponent(parameters[key] ?? '');
      this.oHashChanger.replaceHash(pattern.replace(PARAMETER, fill));
    }
    return this;
  }

  getTargets(): Targets {
    return this._targets;
  }

  override destroy(): void {
    this.stop();
    this._targets.destroy();
    super.destroy();
  }

  _follow(): void {
    for (const { name, pattern, target = [] } of this._routes) {
      const values = pattern !== undefined && match(pattern, this.oHashChanger.getHash());
      if (values) {
        this._targets
          .display(target)
          .then(() => this.fireEvent('routeMatched', { name, arguments: values }))
          .catch((error) => Log.error(`The route "${name}" could not be shown`, error));
        return;
      }
    }
  }
}

export default Router;

function match(pattern: string, hash: string): Record<string, string> | undefined {
  // texts and names of parameters take turns
  const pieces = pattern.split(PARAMETER);
  const names = pieces.filter((_, index) => index % 2);
  const source = pieces.map((piece, index) => (index % 2 ? '([^/]+)' : escapeRegExp(piece)));
  const values = new RegExp(`^${source.join('')}$`).exec(hash)?.slice(1);
  return (
    values && Object.fromEntries(names.map((name, i) => [name, decodeURIComponent(values[i])]))
  );
}
