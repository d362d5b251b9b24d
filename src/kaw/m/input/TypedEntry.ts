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
import type { Model } from '../../ui/model/Model.ts';
import { ParseValueException } from '../../ui/model/ParseValueException.ts';
import type { PropertyBinding } from '../../ui/model/PropertyBinding.ts';
import { EntryPlace } from '../../ui/model/support/EntryPlace.ts';
import { ValidateValueException } from '../../ui/model/ValidateValueException.ts';

/** What follows for the text that was typed so far. */
export interface Typing {
  /** Saves it. */
  finish(): void;
  /** Takes it back. */
  drop(): void;
}

type Owner = Control & { setValue(value: unknown): unknown };

interface Refused {
  value: unknown;
  place: EntryPlace;
  /** That of the owner then. */
  context: Context;
}

export class TypedEntry {
  /** Those that typing changes. A field may be bound by any of them. */
  static readonly PROPERTIES = ['value', 'selectedKey', 'dateValue'];

  private readonly owner: Owner;
  private readonly typing: Typing;
  private place: EntryPlace | undefined;
  /** Where the text belongs while the owner is at another place. */
  private target: Context | undefined;
  /** The last value, if the model takes it for none. It is in the field alone. */
  private refused: Refused | undefined;

  /** The owner has the value, whether it is the field itself or has that inside. */
  constructor(owner: Owner, typing: Typing) {
    this.owner = owner;
    this.typing = typing;
    // the rendering takes over the element of an ended field with the same id, but not what was typed there
    const former = owner.getDomRef('inner') as Partial<HTMLInputElement> | null;
    if (former?.defaultValue !== undefined) {
      former.value = former.defaultValue;
    }
  }

  /** The property has been bound: has its binding know whether the user is in the field. */
  watch(name: string): void {
    const binding = this.owner.getBinding<PropertyBinding>(name);
    if (binding && TypedEntry.PROPERTIES.includes(name)) {
      binding.isTypedInto = () => document.activeElement === this.owner.getFocusDomRef();
      this.tellBindings(false);
    }
  }

  /** A key has been pressed. The first one decides. Who has taken back what was typed begins anew. */
  note(isNew = false): void {
    this.refused = undefined;
    this.place ??= this.readPlace();
    if (isNew) {
      this.tellBindings(true);
    }
  }

  /** The user has done with the text: the owner goes on with the entry that has come to its place. */
  forget(): void {
    this.place = undefined;
    this.turnTo(undefined);
    this.tellBindings(false);
  }

  /** Answers what tells later whether the owner still shows the same entry. */
  remember(): () => boolean {
    const place = this.readPlace();
    const model = this.getModel();
    const context = this.getBinding()?.getContext();
    return () => {
      const isHere =
        place && model
          ? place.find(model) === this.getPath()
          : this.getBinding()?.getContext() === context;
      return isHere && this.getModel() === model;
    };
  }

  /** Whether the entry has come to the place of the context: the owner only has to follow it there. */
  isAt(context: Context | null | undefined): boolean {
    const model = EntryPlace.asPlacing(context?.getModel());
    const path = model && this.place?.find(model);
    return path !== undefined && `${path}/`.startsWith(`${context!.getPath()}/`);
  }

  /** The present context of the entry that was shown at the one given, and has the typed one in it or is that. */
  findAround(shown: Context, model?: Model): Context | undefined {
    const path = shown.getPath();
    const placing = EntryPlace.asPlacing(model);
    const isAround =
      this.getModel() === shown.getModel() && `${this.getPath()}/`.startsWith(`${path}/`);
    const present = placing && isAround ? this.place?.find(placing) : undefined;
    return present ? placing!.getContext(firstSteps(present, path.split('/').length)) : undefined;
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

  /**
   * The model has another value to show. What it has refused comes back where the page leads the owner after the
   * entry, but not once the entry itself has shown its own value again.
   */
  update(name: string, show: () => void): void {
    const { refused } = this;
    if (!this.follow()) {
      return;
    }
    show();
    if (!refused || name !== 'value') {
      return;
    }
    const context = this.getBinding()?.getContext();
    const isLed = context !== refused.context;
    const isHere = !!context && context.getPath() === refused.place.find(this.getModel()!);
    if (isLed || isHere) {
      this.refused = undefined;
    }
    if (isLed && isHere) {
      this.owner.setValue(refused.value);
    }
  }

  /** Gives the model a value, be it for the entry that is shown or for one that has moved. */
  save(name: string, value: unknown, saveHere: () => void): void {
    if (!this.saveElsewhere(name, value)) {
      saveHere();
    }
    if (name === 'value' && !this.owner.isPropertyBeingUpdated(name)) {
      this.refused = this.findRefused(value);
    }
  }

  private tellBindings(isTyping: boolean): void {
    for (const name of TypedEntry.PROPERTIES) {
      const binding = this.owner.getBinding<PropertyBinding>(name);
      const parts = binding instanceof CompositeBinding ? binding.getBindings() : [binding];
      for (const part of parts) {
        part?._followTyping?.(isTyping);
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

  private findRefused(value: unknown): Refused | undefined {
    const binding = this.owner.getBinding<PropertyBinding>('value');
    const isRefused = binding?.getDataState()?.getInvalidValue() !== undefined;
    const [model, context] = [this.getModel(), this.getBinding()?.getContext()];
    return isRefused && context && model
      ? { value, context, place: new EntryPlace((this.target ?? context).getPath(), model) }
      : undefined;
  }

  /** Answers whether the value goes to another place than the one that the owner is bound to. */
  private saveElsewhere(name: string, value: unknown): boolean {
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
    const isHere = path === this.getPath();
    return path === undefined || isHere ? undefined : model!.getContext(path);
  }

  private readPlace(): EntryPlace | undefined {
    const model = this.getModel();
    const path = this.getPath();
    // one that is still to be made, as by the text itself, can't have gone
    return model && path && model.getObject(path) !== undefined
      ? new EntryPlace(path, model)
      : undefined;
  }

  /** Of the entry that the owner shows. */
  private getPath(): string | undefined {
    const binding = this.getBinding();
    if (binding?.isRelative()) {
      return binding.getContext()?.getPath();
    }
    const path = binding?.getResolvedPath();
    return path && (path.replace(/\/[^/]*$/, '') || '/');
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

const firstSteps = (path: string, count: number) => path.split('/').slice(0, count).join('/');

/** What can't be read comes back when the page leads the field after its entry. */
function giveUp(error: unknown): void {
  if (!(error instanceof ParseValueException || error instanceof ValidateValueException)) {
    throw error;
  }
}

/** An amount and its currency, for instance, are parts of the same entry: one of them tells where that is. */
function partInEntry(binding: PropertyBinding | undefined): PropertyBinding | undefined {
  if (!(binding instanceof CompositeBinding)) {
    return binding;
  }
  const parts = binding.getBindings();
  return parts.find((part) => part.isRelative() && part.getContext()) ?? parts[0];
}
