/** Named places of a component: each is a view, and the control of the root view that shows it. */
import { BaseObject } from '../../base/BaseObject.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Control } from '../Control.ts';
import { Element } from '../Element.ts';
import { View } from '../mvc/View.ts';
import type { Views } from './Views.ts';

export interface Target {
  /** The name of the view is these two, joined by a dot. */
  viewPath?: string;
  viewName?: string;
  viewType?: string;
  viewId?: string;
  controlId?: string;
  controlAggregation?: string;
  /** Whether the other children of the aggregation are taken out. */
  clearControlAggregation?: boolean;
}

export interface TargetsSettings {
  targets?: Record<string, Target> | undefined;
  /** What holds for each target that doesn't say otherwise. */
  config?: Target | undefined;
  views: Views;
}

/** A control that shows one of its children at a time. */
type Pager = Element & { to?(id: string): unknown };

export class Targets extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.core.routing.Targets');
  }

  readonly _targets: Map<string, Target>;
  readonly _views: Views;
  /** Views show in the order in which they were asked for, however long each takes to load. */
  _latest: Promise<unknown> = Promise.resolve();

  constructor({ targets = {}, config, views }: TargetsSettings) {
    super();
    this._targets = new Map(
      Object.entries(targets).map(([name, target]) => [name, { ...config, ...target }]),
    );
    this._views = views;
  }

  display(names: string | string[]): Promise<View[]> {
    const shown = this._latest.then(async () => {
      const views: (View | undefined)[] = [];
      for (const name of [names].flat()) {
        views.push(await this._displayOne(name));
      }
      return views.filter((view) => !!view);
    });
    this._latest = shown.catch(() => {});
    return shown;
  }

  override destroy(): void {
    this._views.destroy();
    super.destroy();
  }

  async _displayOne(name: string): Promise<View | undefined> {
    const target = this._targets.get(name);
    if (!target) {
      throw new Error(`The target with the name "${name}" does not exist!`);
    }
    const { component } = this._views;
    const root = await component.rootControlLoaded();
    if (component.isDestroyed()) {
      return undefined;
    }

    const { viewPath, viewName, viewType: type = 'XML', viewId: id } = target;
    const fullName = viewPath ? `${viewPath}.${viewName}` : viewName;
    const view = await this._views.getView({ id, viewName: fullName, type });
    if (!component.isDestroyed()) {
      place(view, target, root);
    }
    return view;
  }
}

export default Targets;

function place(view: View, target: Target, root: Control | null | undefined): void {
  const { controlId = '', controlAggregation = '' } = target;
  const holder: Pager | undefined =
    (root instanceof View ? root.byId(controlId) : undefined) ?? Element.getElementById(controlId);
  const aggregation = holder?.getMetadata().getAggregation(controlAggregation);
  if (!holder || !aggregation) {
    throw new Error(
      `There is no control "${controlId}" with an aggregation "${controlAggregation}"`,
    );
  }

  if (target.clearControlAggregation && aggregation.multiple) {
    holder.removeAllAggregation(controlAggregation);
  }
  if (view.getParent() !== holder) {
    holder.applySettings({ [controlAggregation]: view });
  }
  holder.to?.(view.getId());
}
