/** A part of a controller that several controllers can have. It follows the hooks of its controller. */
import { BaseObject } from '../../base/BaseObject.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Element } from '../Element.ts';
import type { Controller } from './Controller.ts';
import type { View } from './View.ts';

export class ControllerExtension extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.core.mvc.ControllerExtension', {
      metadata: { stereotype: 'controllerextension' },
    });
  }

  /** The controller that has the extension. */
  declare base: Controller | undefined;

  getView(): View | undefined {
    return this.base?.getView();
  }

  byId<Found extends Element = Element>(localId: string): Found | undefined {
    return this.base?.byId<Found>(localId);
  }
}

export default ControllerExtension;
