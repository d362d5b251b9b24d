/** The views that the targets of a component show. Each is made once, when it is first needed. */
import { BaseObject } from '../../base/BaseObject.ts';
import { declareClass } from '../../base/declareClass.ts';
import { View } from '../mvc/View.ts';
import type { ViewSettings } from '../mvc/view/types.ts';
import type { UIComponent } from '../UIComponent.ts';

export class Views extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.core.routing.Views');
  }

  readonly component: UIComponent;
  readonly _views = new Map<string, Promise<View>>();

  constructor(component: UIComponent) {
    super();
    this.component = component;
  }

  /** A view that has failed is tried again. */
  getView({ id, viewName, type }: ViewSettings): Promise<View> {
    const key = `${viewName}#${id}`;
    let view = this._views.get(key);
    if (!view) {
      const settings = { id: id && this.component.createId(id), viewName, type };
      view = this.component.runAsOwner(() => View.create(settings));
      this._views.set(key, view);
      view.catch(() => this._views.delete(key));
    }
    return view;
  }

  override destroy(): void {
    for (const loading of this._views.values()) {
      loading.then(
        (view) => view.destroy(),
        () => {},
      );
    }
    this._views.clear();
    super.destroy();
  }
}

export default Views;
