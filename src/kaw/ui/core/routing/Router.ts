/**
 * Shows the targets of the first route whose pattern fits the hash. In a pattern, as "orders/{id}",
 * braces stand for one segment. What follows a "?" in the hash belongs to others.
 */
import Log from '../../../base/Log.ts';
import escapeRegExp from '../../../base/strings/escapeRegExp.ts';
import { declareClass } from '../../base/declareClass.ts';
import { EventProvider } from '../../base/EventProvider.ts';
import type { UIComponent } from '../UIComponent.ts';
import { HashChanger } from './HashChanger.ts';
import type { TargetSettings } from './Target.ts';
import { Targets } from './Targets.ts';
import { Views } from './Views.ts';

export interface Route {
  name?: string;
  pattern?: string;
  target?: string | string[];
}

/** What "routeMatched" tells. */
interface Match {
  name: string | undefined;
  arguments: Record<string, string>;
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
  /** Where the user wants to be. */
  _current: Match | undefined;
  _progress: 'loading' | 'shown' | 'failed' = 'shown';

  constructor(
    routes: Route[] | Record<string, Route>,
    config: TargetSettings,
    owner: UIComponent,
    targets?: Record<string, TargetSettings>,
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
    this._current = undefined;
    this._progress = 'shown';
    this.oHashChanger.detachEvent('hashChanged', this._follow, this);
    return this;
  }

  isInitialized(): boolean {
    return this._isInitialized;
  }

  /**
   * "routeMatched" tells `name` and `arguments` once the targets are shown. Where that has failed, the
   * same call tries again. A hash that fits no route fires "bypassed".
   */
  navTo(name: string, parameters: Record<string, string | number> = {}): this {
    const pattern = this._routes.find((route) => route.name === name)?.pattern;
    if (pattern === undefined) {
      Log.error(`Route with name ${name} does not exist`);
      return this;
    }
    const fill = (_: string, key: string) => encodeURIComponent(parameters[key] ?? '');
    const hash = pattern.replace(PARAMETER, fill);
    if (this._progress === 'shown') {
      this.oHashChanger.setHash(hash);
    } else if (this._progress === 'failed' && hash === this.oHashChanger.getHash()) {
      this._follow();
    } else {
      // where the user has not arrived, no way back leads to
      this.oHashChanger.replaceHash(hash);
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
    const hash = this.oHashChanger.getHash();
    this._targets.withdraw();

    for (const { name, pattern, target = [] } of this._routes) {
      const values = pattern !== undefined && match(pattern, hash);
      if (values) {
        this._current = { name, arguments: values };
        this._show(target, this._current);
        return;
      }
    }
    this._current = undefined;
    this._progress = 'shown';
    if (this.hasListeners('bypassed')) {
      this.fireEvent('bypassed', { hash });
    } else {
      Log.error(`No route fits the hash "${hash}"`);
    }
  }

  /** Only what the user wants last counts. */
  _show(target: string | string[], match: Match): void {
    const arrive = () => {
      if (match === this._current) {
        this._progress = 'shown';
        this.fireEvent('routeMatched', match);
      }
    };
    const fail = (error: unknown) => {
      if (match === this._current) {
        this._progress = 'failed';
      }
      Log.error(`The route "${match.name}" could not be shown`, error);
    };
    this._progress = 'loading';
    this._targets
      .display(target)
      .then(arrive, fail)
      .catch((error) => Log.error(`A listener of the route "${match.name}" has failed`, error));
  }
}

export default Router;

/** Browsers write the hash in their own way, so that a pattern's text may come back encoded. */
function match(pattern: string, hash: string): Record<string, string> | undefined {
  // texts and names of parameters take turns
  const pieces = pattern.split(PARAMETER);
  const names = pieces.filter((_, index) => index % 2);
  const source = pieces.map((piece, index) =>
    index % 2 ? '([^/?]+)' : `(?:${escapeRegExp(piece)}|${escapeRegExp(encodeURI(piece))})`,
  );
  const values = new RegExp(`^${source.join('')}(?:\\?.*)?$`).exec(hash)?.slice(1);
  try {
    return (
      values && Object.fromEntries(names.map((name, i) => [name, decodeURIComponent(values[i])]))
    );
  } catch {
    // broken in the address bar or in a link
    return undefined;
  }
}
