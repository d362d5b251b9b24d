import type { PropertyBindingInfo } from '../../base/bindingRecords.ts';
import { declareClass } from '../../base/declareClass.ts';
import { ManagedObject } from '../../base/ManagedObject.ts';
import { Model } from '../../model/Model.ts';
import BindingHelper from './BindingHelper.ts';

/** Stands in for a control where only the value of a binding is wanted. */
export class SimpleControl extends ManagedObject {
  static {
    declareClass(this, 'kaw.ui.integration.util.SimpleControl', {
      metadata: { library: 'kaw.ui.integration', properties: { resolved: { type: 'any' } } },
    });
  }

  /** Hears of every value that the binding delivers. */
  declare onResolved: (() => void) | undefined;
  declare _resolved: unknown;

  /**
   * Binds `resolved` as the source would, with relative paths starting at `path`. Only the models that
   * the binding reads are taken over: a card has a dozen.
   */
  follow(info: PropertyBindingInfo, source: Model | ManagedObject, path: string): void {
    for (const name of BindingHelper.getModelNames(info)) {
      if (source instanceof Model) {
        this.setModel(name ? undefined : source, name);
      } else {
        this.setModel(source.getModel(name), name);
        this.setBindingContext(name ? source.getBindingContext(name) : undefined, name);
      }
    }
    this.bindObject(path);
    this.bindProperty('resolved', info);
  }

  /** Lets go of the binding, its value and all models. */
  release(): void {
    this.unbindProperty('resolved', true);
    for (const { model } of Object.values(this.mObjectBindingInfos)) {
      this.unbindObject(model);
    }
    for (const key of Object.keys(this.oModels)) {
      const name = key === 'undefined' ? undefined : key;
      this.setBindingContext(undefined, name).setModel(undefined, name);
    }
    this._resolved = undefined;
  }

  /** Unlike other properties, this one keeps an absent value apart from null. */
  getResolved(): unknown {
    return this._resolved;
  }

  setResolved(value: unknown): this {
    this._resolved = value;
    this.onResolved?.();
    return this;
  }
}

export default SimpleControl;
