/**
 * What the user has made of a field, until it is submitted. When new data comes it stays with its record:
 * the text of one record must neither vanish nor stand on another.
 */
import deepEqual from '../../../../base/util/deepEqual.ts';
import focusedElement from '../../../core/element/focusedElement.ts';
import type { Model } from '../../../model/Model.ts';
import type { Card } from '../../widgets/Card.ts';
import awaitedModels from '../awaitedModels.ts';
import type { FormControl } from './formTypes.ts';
import idOf from './idOf.ts';
import type { FieldKind } from './kindOf.ts';
import toFieldValue from './toFieldValue.ts';

interface Typed {
  value: unknown;
}

interface Place {
  path: string;
  model: Model;
}

/** What has been typed for a record, if anything, and the id by which that is known. */
interface Entry {
  id: unknown;
  typed: Typed | undefined;
}

export class TypedValue {
  /** Those of a control through which a manifest can bind its value. */
  static readonly PROPERTIES = ['value', 'selectedKey', 'dateValue'];

  private readonly control: FormControl;
  private readonly kind: FieldKind;
  private readonly card: Card;
  /** What the manifest has given it. */
  private readonly initial: unknown;
  /** What the field would have without the user; none while that is what it has. */
  private given: Typed | undefined;
  /** Since the field has last been read from the model. What was typed may have been submitted meanwhile. */
  private hasBeenChanged = false;
  /** Of the latest record, while the model has none. */
  private absent: Entry | undefined;
  /** For records that have given way to others, by their ids. */
  private readonly left = new Map<unknown, Typed>();

  constructor(control: FormControl, kind: FieldKind, card: Card) {
    this.control = control;
    this.kind = kind;
    this.card = card;
    this.initial = kind.read(control);
  }

  /** The user has changed the field, which had the former value. */
  note(former: unknown): void {
    this.setGiven(this.given ? this.given.value : former);
  }

  /**
   * To be called before the form's model, with that former value, follows the field. A combo box gives its data
   * the key with each step of the user's, and tells of the change only when the choice is made. A step back to what
   * the data has ends nothing: if the next one leads to the former choice, that tells of no change.
   */
  noteSteps(former: unknown): void {
    const { control } = this;
    if (!this.given && control._isEdited?.()) {
      this.note(former);
    }
  }

  /** What the user has made of the field, if that is other than what its data, or its manifest, gives it. */
  findPending(): Typed | undefined {
    // a text that can't be read is no value, and must not come back as an empty field
    const isKept = this.isPending() && !this.kind.isGarbled?.(this.control);
    return isKept ? { value: this.kind.read(this.control) } : undefined;
  }

  /** Whether the field is empty since its data has failed to come, and not by the user's will. */
  isMissing(): boolean {
    return (
      !this.given &&
      TypedValue.PROPERTIES.some((name) => awaitedModels.findFailure(this.control, name))
    );
  }

  /**
   * The value goes out with its record; the answer is to be called once the server has it. By then the field
   * may show another record, whose text can be the same and is still to be saved.
   */
  submit(): () => void {
    const submitted = this.kind.read(this.control);
    const ids = this.findIds();
    const isSaved = (id: unknown, typed: Typed | undefined) =>
      ids.includes(id) && deepEqual(typed?.value, submitted);

    return () => {
      if (this.absent && isSaved(this.absent.id, this.absent.typed)) {
        this.absent.typed = undefined;
      }
      for (const [id, typed] of this.left) {
        if (isSaved(id, typed)) {
          this.left.delete(id);
        }
      }
      if (deepEqual(this.findIds(), ids) && deepEqual(this.kind.read(this.control), submitted)) {
        this.given = undefined;
      }
    };
  }

  /**
   * To be called before the record goes from the model without another in its place; `forget` is due after it.
   * Should the record come back, so does its text. Answers whether the field shows that record.
   */
  setAside(model: Model): boolean {
    const path = this.findPath(model);
    if (path === undefined) {
      return false;
    }
    this.absent ??= this.describe(path, model);
    return true;
  }

  /** The field has nothing but what the model gives it. */
  forget(): void {
    this.given = undefined;
    if (focusedElement() === this.control) {
      this.control._dropTyping?.();
    }
    this.readModel();
    if (!TypedValue.PROPERTIES.some((name) => this.control.isBound(name))) {
      this.write(this.initial);
    }
  }

  /**
   * To be called before new data goes into the model; the answer, after it, tells whether the record is the
   * one in view. Where neither the former nor the new one has an id, `isRepeated` says whether they are the same;
   * a field that shows no data keeps its text then, since that may be no more than a list of options.
   */
  hold(model: Model, isRepeated: boolean): () => boolean {
    const path = this.findPath(model);
    if (path === undefined) {
      return () => true;
    }
    const { absent } = this;
    const { id: formerId, typed } = absent ?? this.describe(path, model);
    this.absent = undefined;
    if (!this.isPending()) {
      this.given = undefined;
    }

    return () => {
      const showsData = this.findPlacesOfData().length > 0;
      const id = idAround(path, model);
      const hasId = id !== undefined || formerId !== undefined;
      const isSame = hasId ? id === formerId : isRepeated || !showsData;
      const isInView = isSame && !absent;
      if (!isInView) {
        this.forget();
      } else if (!this.given && showsData) {
        this.readModel();
      }
      if (!isSame && typed && formerId !== undefined) {
        this.left.set(formerId, typed);
      }
      const own = isSame ? typed : this.left.get(id);
      this.left.delete(id);
      if (own) {
        this.restore(own.value);
        // else the model would tell of that later, at the cost of a second manifest
        model.checkUpdate();
      }
      return isInView;
    };
  }

  /** Data that is the same as before has told of no change, and so left the user's value in view. */
  private readModel(): void {
    for (const name of this.hasBeenChanged ? TypedValue.PROPERTIES : []) {
      this.control.updateProperty(name);
    }
    this.hasBeenChanged = false;
  }

  private isPending(): boolean {
    // the user may have gone back to that, of which no control tells
    return !!this.given && !deepEqual(this.kind.read(this.control), this.given.value);
  }

  private describe(path: string, model: Model): Entry {
    return { id: idAround(path, model), typed: this.findPending() };
  }

  private restore(typed: unknown): void {
    const value = this.kind.read(this.control);
    if (!deepEqual(value, typed)) {
      this.write(typed);
      this.setGiven(value);
    }
  }

  private write(value: unknown): void {
    this.kind.write(this.control, toFieldValue('', this.kind.describe(value)), this.card);
  }

  private setGiven(value: unknown): void {
    this.hasBeenChanged = true;
    this.given = deepEqual(this.kind.read(this.control), value) ? undefined : { value };
  }

  /** Where the model has the value, or the record that the field belongs to. */
  private findPath(model: Model): string | undefined {
    return this.findPlaces().find((place) => place.model === model)?.path;
  }

  /** Of the records that the field shows at the moment. */
  private findIds(): unknown[] {
    return this.findPlaces().map(({ path, model }) => idAround(path, model));
  }

  /** A field that shows no data is for the record that the form shows. */
  private findPlaces(): Place[] {
    const places = this.findPlacesOfData();
    const model = this.control.getModel();
    const path = `${this.control.getBindingContext()?.getPath() ?? ''}/`;
    return places.length > 0 || !model ? places : [{ path, model }];
  }

  private findPlacesOfData(): Place[] {
    const { control } = this;
    const others: Model[] = Object.values(this.card._models.internal);
    const parts = TypedValue.PROPERTIES.flatMap(
      (name) => control.getBindingInfo(name)?.parts ?? [],
    ).filter((part) => typeof part === 'object');

    return parts.flatMap((part) => {
      const model = part.path === undefined ? undefined : control.getModel(part.model);
      const path = model?.resolve(part.path, control.getBindingContext(part.model));
      return model && path !== undefined && !others.includes(model) ? [{ path, model }] : [];
    });
  }
}

export default TypedValue;

/** The id of the innermost record around the path that has one. */
function idAround(path: string, model: Model): unknown {
  let end = path.lastIndexOf('/');
  while (end >= 0) {
    const id = idOf(model.getObject(path.slice(0, end) || '/'));
    if (id !== undefined) {
      return id;
    }
    end = end > 0 ? path.lastIndexOf('/', end - 1) : -1;
  }
  return undefined;
}
