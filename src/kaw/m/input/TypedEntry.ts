/**
 * Knows the entry of JSON or XML data for which the user types. Its path is a place, and another entry may
 * come there meanwhile: the typed text then follows its own.
 */
import type { Control } from '../../ui/core/Control.ts';
import type { ClientModel } from '../../ui/model/ClientModel.ts';
import type { Context } from '../../ui/model/Context.ts';
import type { PropertyBinding } from '../../ui/model/PropertyBinding.ts';
import rememberPlace, { type FindPlace } from '../list/rememberPlace.ts';

export class TypedEntry {
  private readonly owner: Control;
  private readonly finish: () => void;
  private find: FindPlace | undefined;
  /** Where the text is being saved; null for an entry that is gone. */
  private target: Context | null | undefined;

  /** The owner has the value, whether it is the field itself or has that inside. `finish` saves what was typed. */
  constructor(owner: Control, finish: () => void) {
    this.owner = owner;
    this.finish = finish;
  }

  /** A key has been pressed. The first one decides. */
  note(): void {
    const model = this.getModel();
    const path = this.getBinding()?.getContext()?.getPath();
    if (!this.find && model && path) {
      this.find = rememberPlace(path, model);
    }
  }

  forget(): void {
    this.find = undefined;
  }

  /** The data has changed: saves the text if its entry has moved, before the field shows the other one. */
  follow(): void {
    const model = this.getModel();
    if (!this.find || !model) {
      return;
    }
    const path = this.find();
    if (path !== this.getBinding()?.getContext()?.getPath()) {
      this.forget();
      this.target = path === undefined ? null : model.getContext(path);
      try {
        this.finish();
      } finally {
        this.target = undefined;
      }
    }
  }

  /** Answers whether the value goes to another place than the one that the owner is bound to. */
  save(value: unknown): boolean {
    if (this.target) {
      this.getBinding()?._setExternalValue(value, this.target);
    }
    return this.target !== undefined;
  }

  isSaving(): boolean {
    return this.target !== undefined;
  }

  private getBinding(): PropertyBinding | undefined {
    return this.owner.getBinding<PropertyBinding>('value');
  }

  private getModel(): ClientModel | undefined {
    const model = this.getBinding()?.getModel();
    return model?.isA('kaw.ui.model.ClientModel') ? (model as ClientModel) : undefined;
  }
}

export default TypedEntry;
