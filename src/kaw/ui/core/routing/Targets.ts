/** The targets of a component by their names. */
import { BaseObject } from '../../base/BaseObject.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { View } from '../mvc/View.ts';
import { Target, type TargetSettings } from './Target.ts';
import type { Views } from './Views.ts';

export interface TargetsSettings {
  targets?: Record<string, TargetSettings> | undefined;
  /** What holds for each target that doesn't say otherwise. */
  config?: TargetSettings | undefined;
  views: Views;
}

interface Wish {
  settled?: Promise<unknown>;
}

export class Targets extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.core.routing.Targets');
  }

  readonly _targets: Map<string, Target>;
  readonly _views: Views;
  /** What was asked for last, by the place that shows it. */
  readonly _wishes = new Map<string, Wish>();

  constructor({ targets = {}, config, views }: TargetsSettings) {
    super();
    this._targets = new Map(
      Object.entries(targets).map(([name, settings]) => [
        name,
        new Target({ ...config, ...settings }, views),
      ]),
    );
    this._views = views;
  }

  /**
   * Answers the views that it has shown. Where one takes the place of another, what was asked for last
   * shows, however long the others take to load. Views that stand side by side keep the order of the calls.
   */
  display(names: string | string[]): Promise<View[]> {
    const wish: Wish = {};
    const shown = this._fulfil(wish, [names].flat());
    wish.settled = shown.catch(() => {});
    return shown;
  }

  /** Views that are still loading take nobody's place any more. */
  withdraw(): void {
    this._wishes.clear();
  }

  override destroy(): void {
    this._views.destroy();
    super.destroy();
  }

  async _fulfil(wish: Wish, names: string[]): Promise<View[]> {
    const targets = names.map((name) => this._getTarget(name));
    const before = new Map(this._wishes);
    for (const target of targets) {
      this._wishes.set(target.getPlace(), wish);
    }

    const views: View[] = [];
    for (const target of targets) {
      const view = await target.load();
      if (this._views.component.isDestroyed()) {
        return [];
      }
      const place = target.getPlace();
      const replaces = target.replacesOthers();
      if (!replaces) {
        await before.get(place)?.settled;
      }
      if (!replaces || this._wishes.get(place) === wish) {
        target.show(view);
        views.push(view);
      }
    }
    return views;
  }

  _getTarget(name: string): Target {
    const target = this._targets.get(name);
    if (!target) {
      throw new Error(`The target with the name "${name}" does not exist!`);
    }
    return target;
  }
}

export default Targets;
