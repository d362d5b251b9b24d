/** A named place of a component: a view, and the control of the root view that shows it. */
import Log from '../../../base/Log.ts';
import { BaseObject } from '../../base/BaseObject.ts';
import { declareClass } from '../../base/declareClass.ts';
import { Element } from '../Element.ts';
import { View } from '../mvc/View.ts';
import type { Views } from './Views.ts';

export interface TargetSettings {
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

/** A control that shows one of its children at a time, and may know the way that the user has come. */
type Pager = Element & { to?(id: string): unknown; backToPage?(id: string): unknown };

export class Target extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.core.routing.Target');
  }

  readonly _settings: TargetSettings;
  readonly _views: Views;

  constructor(settings: TargetSettings, views: Views) {
    super();
    this._settings = settings;
    this._views = views;
  }

  /** The same for all targets that show in the same aggregation. */
  getPlace(): string {
    const { controlId, controlAggregation } = this._settings;
    return `${controlId}/${controlAggregation}`;
  }

  /** Settles when the control that shows it is there as well. */
  async load(): Promise<View> {
    const { viewPath, viewName, viewType: type = 'XML', viewId: id } = this._settings;
    await this._views.component.rootControlLoaded();
    const fullName = viewPath ? `${viewPath}.${viewName}` : viewName;
    return this._views.getView({ id, viewName: fullName, type });
  }

  /** Whether its view takes the place of the one before, and doesn't stand beside it. */
  replacesOthers(): boolean {
    const { holder, aggregation } = this._findHolder();
    return !!(this._settings.clearControlAggregation || holder.to || !aggregation.multiple);
  }

  /** Where the user has come through the view, this is the way back to it. */
  show(view: View): void {
    const { holder, aggregation } = this._findHolder();
    if (this._settings.clearControlAggregation && aggregation.multiple) {
      holder.removeAllAggregation(aggregation.name);
    }
    if (view.getParent() !== holder) {
      try {
        holder.applySettings({ [aggregation.name]: view });
      } catch (error) {
        if (view.getParent() !== holder) {
          throw error;
        }
        // as of a formatter that reads data which is still on its way: the rest of the page is there
        Log.error(`A part of ${view} has failed`, error);
        holder.invalidate();
      }
    }
    holder.backToPage?.(view.getId());
    holder.to?.(view.getId());
  }

  _findHolder() {
    const { controlId = '', controlAggregation = '' } = this._settings;
    const root = this._views.component.getRootControl();
    const holder: Pager | undefined =
      (root instanceof View ? root.byId(controlId) : undefined) ??
      Element.getElementById(controlId);
    const aggregation = holder?.getMetadata().getAggregation(controlAggregation);
    if (!holder || !aggregation) {
      throw new Error(
        `There is no control "${controlId}" with an aggregation "${controlAggregation}"`,
      );
    }
    return { holder, aggregation };
  }
}

export default Target;
