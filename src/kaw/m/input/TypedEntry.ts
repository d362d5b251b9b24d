/**
 * Knows the entry of JSON or XML data for which the user types. Its path is a place, and another entry may come
 * there meanwhile: the text goes to its own, whenever its user is done with it, and until then the field shows
 * nothing else.
 */
import { SyncPromise } from '../../ui/base/SyncPromise.ts';
import type { Control } from '../../ui/core/Control.ts';
import BindingMode from '../../ui/model/BindingMode.ts';
import type { ClientModel } from '../../ui/model/ClientModel.ts';
import { CompositeBinding } from '../../ui/model/CompositeBinding.ts';
import type { Context } from '../../ui/model/Context.ts';
import { ParseValueException } from '../../ui/model/ParseValueException.ts';
import type { PropertyBinding } from '../../ui/model/PropertyBinding.ts';
import { ValidateValueException } from '../../ui/model/ValidateValueException.ts';
import { EntryPlace } from '../list/EntryPlace.ts';

/** What follows for the text that was typed so far. */
export interface Typing {
  /** Saves it. */
  finish(): void;
  /** Takes it back. */
  drop(): void;
}

export class TypedEntry {
  /** Those that typing changes. A field may be bound by any of them. */
  static readonly PROPERTIES = ['value', 'selectedKey', 'dateValue'];

  private readonly owner: Control;
  private readonly typing: Typing;
  private place: EntryPlace | undefined;
  /** Where the text belongs while the owner is at another place. */
  private target: Context | undefined;

  /** The owner has the value, whether it is the field itself or has that inside. */
  constructor(owner: Control, typing: Typing) {
    this.owner = owner;
    this.typing = typing;
  }

  /** The property has been bound: has its binding know whether the user is in the field. */
  watch(name: string): void {
    const binding = this.owner.getBinding<PropertyBinding>(name);
    if (binding && TypedEntry.PROPERTIES.includes(name)) {
      binding.isTypedInto = () => document.activeElement === this.owner.getFocusDomRef();
    }
  }

  /** A key has been pressed. The first one decides. */
  note(): void {
    const model = this.getModel();
    const path = this.getBinding()?.getContext()?.getPath();
    if (!this.place && model && path) {
      this.place = new EntryPlace(path, model);
    }
  }

  /** The user has done with the text: the owner goes on with the entry that has come to its place. */
  forget(): void {
    this.place = undefined;
    this.turnTo(undefined);
  }

  /** Whether the entry has come to the place of the context: the owner only has to follow it there. */
  isAt(context: Context | null | undefined): boolean {
    const model = EntryPlace.asPlacing(context?.getModel());
    const path = model && this.place?.find(model);
    return path !== undefined && `${path}/`.startsWith(`${context!.getPath()}/`);
  }

  /**
   * The data has changed. Answers whether the owner may show it: where the entry has moved, the user types on for
   * that, and the page may lead its form there.
   */
  follow(): boolean {
    const model = this.getModel();
    if (!this.place || !model) {
      return true;
    }
    const path = this.place.find(model);
    if (path === undefined) {
      // kept in the field, it would pass for the value of an entry that has the same as this one had
      this.forget();
      this.typing.drop();
      return true;
    }
    this.turnTo(this.findElsewhere());
    return !this.target;
  }

  /** The user has left the owner, or that is about to go on: saves the text if its entry has moved. */
  settle(): void {
    if (!this.follow()) {
      this.place = undefined;
      try {
        this.typing.finish();
      } finally {
        this.forget();
      }
    }
  }

  /** Back at its place, the owner takes up what it has missed. */
  private turnTo(target: Context | undefined): void {
    const isBack = !!this.target && !target;
    this.target = target;
    if (isBack) {
      for (const name of Object.keys(this.owner.getMetadata().getAllProperties())) {
        this.owner.updateProperty(name);
      }
    }
  }

  /** Answers whether the value goes to another place than the one that the owner is bound to. */
  save(name: string, value: unknown): boolean {
    const binding = this.owner.getBinding<PropertyBinding>(name);
    const part = partInEntry(binding);
    if (this.place) {
      // an entry that has the same may have come here unnoticed
      this.target = this.findElsewhere();
    }
    const { target } = this;
    if (!target || !part?.isRelative() || part.getModel() !== this.getModel()) {
      return false;
    }
    if (binding!.getBindingMode() === BindingMode.TwoWay) {
      SyncPromise.resolve()
        .then(() => binding!._setExternalValue(value, target))
        .catch(giveUp)
        .unwrap();
    }
    return true;
  }

  isSaving(): boolean {
    return !!this.target;
  }

  /** The entry, unless the owner is at its place. */
  private findElsewhere(): Context | undefined {
    const model = this.getModel();
    const path = model && this.place?.find(model);
    const isHere = path === this.getBinding()?.getContext()?.getPath();
    return path === undefined || isHere ? undefined : model!.getContext(path);
  }

  private getBinding(): PropertyBinding | undefined {
    const name = TypedEntry.PROPERTIES.find((each) => this.owner.getBinding(each));
    return name ? partInEntry(this.owner.getBinding<PropertyBinding>(name)) : undefined;
  }

  private getModel(): ClientModel | undefined {
    return EntryPlace.asPlacing(this.getBinding()?.getModel());
  }
}

export default TypedEntry;

/** What can't be read yet is lost: the field goes on to another entry, and could not tell of it. */
function giveUp(error: unknown): void {
  if (!(error instanceof ParseValueException || error instanceof ValidateValueException)) {
    throw error;
  }
}

/** An amount and its currency, for instance, are parts of the same entry: one of them tells where that is. */
function partInEntry(binding: PropertyBinding | undefined): PropertyBinding | undefined {
  return binding instanceof CompositeBinding
    ? binding.getBindings().find((part) => part.isRelative() && part.getContext())
    : binding;
}
