/**
 * What the user has made of a field, until it is submitted. It belongs to the records that the field shows or, for
 * one that shows no data, to those of the form. When others come it is put away, and comes back with its own: the
 * text of one record must neither vanish nor stand on another. Which ones are the same, `recordIds` knows.
 */
import deepEqual from '../../../../base/util/deepEqual.ts';
import type { BindingPart } from '../../../base/bindingRecords.ts';
import focusedElement from '../../../core/element/focusedElement.ts';
import type { Model } from '../../../model/Model.ts';
import type { Card } from '../../widgets/Card.ts';
import awaitedModels from '../awaitedModels.ts';
import BindingHelper from '../BindingHelper.ts';
import providerOf from '../providerOf.ts';
import type { FormControl } from './formTypes.ts';
import type { FieldKind } from './kindOf.ts';
import recordIds from './recordIds.ts';
import toFieldValue from './toFieldValue.ts';

interface Typed {
  value: unknown;
}

/** With the records that it was typed for. */
interface KeptValue extends Typed {
  names: Names;
}

export interface Place {
  path: string;
  model: Model;
}

/** By what the records of a field are known, one of each model: by their ids or, until they have come, by their origin. */
type Names = Map<Model, unknown>;

export class TypedValue {
  /** Those of a control through which a manifest can bind its value. */
  static readonly PROPERTIES = ['value', 'selectedKey', 'dateValue'];

  private readonly control: FormControl;
  private readonly kind: FieldKind;
  private readonly card: Card;
  private readonly id: string;
  /** What the manifest has given it. */
  private readonly initial: unknown;
  /** What the field would have without the user; none while that is what it has. */
  private given: Typed | undefined;
  /** How often the user has changed the field. */
  private changes = 0;
  /** What has been sent of it since nothing was on its way, each with how often it had been changed by then. */
  private sent: (Typed & { changes: number })[] = [];
  /** Since the field has last been read from the model. What was typed may have been submitted meanwhile. */
  private hasBeenChanged = false;
  /** Whether it was typed over data that had yet to come, and would replace that unseen. */
  private isBlind = false;
  /** For records that are not in view. */
  private putAway: KeptValue[] = [];

  constructor(control: FormControl, kind: FieldKind, card: Card, id: string) {
    this.control = control;
    this.kind = kind;
    this.card = card;
    this.id = id;
    this.initial = kind.read(control);
  }

  /** The user has changed the field, which had the former value. */
  note(former: unknown): void {
    this.changes++;
    this.isBlind = this.findPlacesOfData().some(
      ({ path, model }) => awaitedModels.has(model) && model.getProperty(path) === undefined,
    );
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
    return this.isPending() ? this.readTyped() : undefined;
  }

  /** What its data gives it as yet, and the user has gone back to. Something else that is being saved can come next. */
  private findTakenBack(): Typed | undefined {
    const shown = this.kind.read(this.control);
    const isTakenBack = this.sent.some(
      ({ value, changes }) => this.changes > changes && !deepEqual(shown, value),
    );
    return isTakenBack && !this.card._outbox.isEmpty ? this.readTyped() : undefined;
  }

  /** A picker has no value of a text that it can't read, and must not come back empty. */
  private readTyped(): Typed | undefined {
    const isLost = !!this.kind.toData && this.kind.isGarbled?.(this.control);
    return isLost ? undefined : { value: this.kind.read(this.control) };
  }

  /** Whether the field is empty since its data has failed to come, and not by the user's will. */
  isMissing(): boolean {
    return (
      !this.given &&
      TypedValue.PROPERTIES.some((name) => awaitedModels.findFailure(this.control, name))
    );
  }

  /** Whether a changed filter is to bring other records than those that the field belongs to. */
  isBeingLeft(): boolean {
    return this.findPlaces().some(({ model }) => !!providerOf.get(model)?.isFollowingFilter());
  }

  /** Of the records that the field belongs to at the moment. With `isRepeated`, as the same request may bring them again. */
  private findNames(isRepeated = false): Names {
    const ids = new Map<Model, unknown[]>();
    for (const { path, model } of this.findPlaces()) {
      const former = ids.get(model) ?? [];
      if (!hasId(former)) {
        const own = this.findIds(path, model, isRepeated);
        ids.set(model, hasId(own) || own.length > former.length ? own : former);
      }
    }
    return new Map(Array.from(ids, ([model, own]) => [model, this.nameRecord(model, own)]));
  }

  /** A choice by which the customer of an order is picked belongs to the order, whoever that customer is. */
  private findIds(path: string, model: Model, isRepeated: boolean): unknown[] {
    const part = this.showsData() && /^(.+)\/id$/i.exec(path)?.[1];
    const outer = part ? recordIds.around(part, model, isRepeated) : [];
    return recordIds.areKnown(outer) ? outer : recordIds.around(path, model, isRepeated);
  }

  /**
   * A record is known by its ids or, until it has come, by what leads to it; data beside it always by that. Where the form
   * asks for its record, the id changes with each choice, and the choice stays when that brings another.
   */
  private nameRecord(model: Model, ids: unknown[]): unknown {
    const provider = providerOf.get(model);
    const isAbsent = !hasId(ids) && awaitedModels.has(model);
    if (!provider || this.showsData()) {
      return (isAbsent && provider?.origin) || ids;
    }
    if (!isAbsent) {
      provider.hasIds ||= hasId(ids);
    }
    if (this.isOther(model) || provider.followsForm(this.id)) {
      return provider.origin;
    }
    const isNew = hasId(ids) && !recordIds.areKnown(ids);
    if (provider.followsForm() && !isNew) {
      // that there is nobody is an answer, too
      const nobody = isAbsent ? undefined : null;
      const name = provider.nameRecord(ids.findLast(recordIds.areKnown) ?? nobody);
      return name === provider.origin ? name : [name];
    }
    return isAbsent ? provider.origin : ids;
  }

  /** For who tells forms apart: what the user picks in one makes it no other. */
  findRecordIds(): unknown[] {
    const own = [...this.findNames(true)].filter(
      ([model]) => !readsForm(model) || !this.isOther(model),
    );
    return own.map(([model, name]) => {
      return name === providerOf.get(model)?.origin ? undefined : name;
    });
  }

  /** The answer tells whether what was put away last still is, and neither saved nor back in view. */
  followPutAway(): () => boolean {
    const latest = this.putAway.at(-1);
    return () => !!latest && this.putAway.includes(latest);
  }

  /**
   * The value goes out with its record; the answer is to be called once the server has it. By then the field
   * may show another record, whose text can be the same and is still to be saved. A copy of the card can be the sender.
   */
  submit(sender: TypedValue = this): () => void {
    const names = sender.findNames(true);
    const submitted = this.kind.read(sender.control);
    const { changes } = this;
    this.sent = [...(this.card._outbox.isEmpty ? [] : this.sent), { value: submitted, changes }];

    return () => {
      this.putAway = this.putAway.filter(
        (typed) => !this.isSame(typed.names, names) || !deepEqual(typed.value, submitted),
      );
      if (this.isSame(names, this.findNames())) {
        for (const { path, model } of this.findPlaces()) {
          recordIds.markAsSaved(path, model);
        }
        if (deepEqual(this.kind.read(this.control), submitted)) {
          this.given = undefined;
        } else if (this.changes > changes) {
          // also where that has taken back what was just being saved
          this.given = { value: submitted };
        }
      }
    };
  }

  /** What was typed into the field of a copy of the card, for records that are known by an id, stays with these here. */
  adopt(copy: TypedValue): void {
    const typed = copy.findPending();
    const all = typed ? [...copy.putAway, { ...typed, names: copy.findNames() }] : copy.putAway;
    for (const kept of all.filter(({ names }) => recordIds.areKnown([...names.values()]))) {
      this.takeBack(kept.names);
      this.putAway.push(kept);
    }
    const own = this.takeBack(this.findNames());
    if (own) {
      this.restore(own.value);
    }
  }

  /**
   * To be called before new data goes into the model, or the data goes from it without other in its place. The answer,
   * after that, tells whether the record is the one in view. Where neither the former nor the new one has an id,
   * `isRepeated` says whether they are the same; a field that shows no data keeps its text then, since that may be no
   * more than a list of options.
   */
  hold(model: Model, isRepeated: boolean): () => boolean {
    if (this.isOfCard(model)) {
      return this.keep();
    }
    const former = this.findNames(isRepeated);
    if (!former.has(model)) {
      return () => true;
    }
    const { isBlind } = this;
    const typed = this.findPending() ?? this.findTakenBack();
    if (typed && !isBlind) {
      this.putAway.push({ names: former, value: typed.value });
    }
    // a step to what the data has may lead back to the former choice, and that tells of no change
    const isEdited = !!this.control._isEdited?.();
    if (isEdited) {
      this.changes++;
    } else if (!this.isPending()) {
      this.given = undefined;
    }

    return () => {
      const names = this.findNames();
      const showsData = this.showsData();
      const isFound = (own: Names) =>
        isRepeated || !showsData || recordIds.areKnown([...own.values()]);
      const isInView = !isBlind && this.isSame(former, names) && isFound(former);
      const own = this.takeBack(names);

      if (!isInView) {
        this.forget();
        if ((typed || isEdited) && focusedElement() === this.control) {
          // the rest of a word would be taken for a text of the next record
          this.control.getFocusDomRef()?.blur();
        }
      } else if (!this.given && showsData) {
        this.readGiven();
      }
      if (own && isFound(own.names)) {
        this.restore(own.value);
        // else the model would tell of that later, at the cost of a second manifest
        model.checkUpdate();
      }
      return isInView;
    };
  }

  /** Part by part, since a filter can lead to a new model as well. */
  private isSame(former: Names, names: Names): boolean {
    const known = [...former.values()];
    return [...names].every(([model, name], index) => {
      // by that it was known before it has come
      const isOrigin = !!known[index] && known[index] === providerOf.get(model)?.origin;
      return isOrigin || recordIds.areSame(known[index], name) || !this.tellsRecords(model);
    });
  }

  /** Figures beside the record, which have never had an id, are about the same one, also where they fail to come. */
  private tellsRecords(model: Model): boolean {
    return providerOf.get(model)?.hasIds !== false || this.showsData() || !this.isOther(model);
  }

  /** The latest text that was put away for the record. */
  private takeBack(names: Names): KeptValue | undefined {
    const own = this.putAway.findLast((typed) => this.isSame(typed.names, names));
    this.putAway = this.putAway.filter((typed) => !this.isSame(typed.names, names));
    return own;
  }

  /** The field has nothing but what its data, or its manifest, gives it. */
  private forget(): void {
    this.given = undefined;
    this.sent = [];
    this.isBlind = false;
    if (focusedElement() === this.control) {
      this.control._dropTyping?.();
    }
    this.readGiven();
  }

  /** A field can begin with what is no data, such as today's date, and that changes without another record. */
  private keep(): () => boolean {
    const typed = this.findPending();
    return () => {
      if (typed) {
        this.restore(typed.value);
      }
      return true;
    };
  }

  /** Data that is the same as before has told of no change, and so left what the user has made of the former. */
  private readGiven(): void {
    const bound = TypedValue.PROPERTIES.filter((name) => this.control.isBound(name));
    if (this.hasBeenChanged && bound.length === 0) {
      this.write(this.initial);
    }
    for (const name of this.hasBeenChanged ? bound : []) {
      this.control.getBinding(name)?.checkUpdate(true);
    }
    this.hasBeenChanged = false;
  }

  private isPending(): boolean {
    // the user may have gone back to that, of which no control tells
    return !!this.given && !deepEqual(this.kind.read(this.control), this.given.value);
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

  /** Whether the form has another record than the model's. */
  private isOther(model: Model): boolean {
    const own = this.findRecord();
    return own.length > 0
      ? !own.some((place) => place.model === model)
      : model === this.findModelOfHeader();
  }

  /**
   * Where the form's data has no record with an id, it is what goes out with the form, but for what has been asked for by
   * that.
   */
  findRecord(): Place[] {
    // one that has failed to come is still the record
    const isRecord = ({ path, model }: Place) =>
      hasId(recordIds.around(path, model)) || awaitedModels.has(model);
    const own = this.findPlacesOfContext().filter(isRecord);
    const sent = own.length > 0 ? own : this.locate(partsSentBy(this.card)).filter(isRecord);
    const providers = sent.map(({ model }) => providerOf.get(model));
    return sent.filter(({ model }) => {
      const sources = providerOf.get(model)?.findSources() ?? [];
      return !sources.some((source) => providers.includes(source));
    });
  }

  showsData(): boolean {
    return this.findPlacesOfData().length > 0;
  }

  private findPlaces(): Place[] {
    const places = this.findPlacesOfData();
    return places.length > 0 ? places : this.findPlacesOfForm();
  }

  /**
   * Its record, be that shown beside the form alone, and those that its texts and fields show. Where that is nothing, the
   * header says what the form is about.
   */
  private findPlacesOfForm(): Place[] {
    const shown = this.locate(partsOf(this.card.getBaseContent()?.getParsedConfiguration()));
    const record = this.findRecord();
    const isShown = record.some(({ model }) => shown.some((place) => place.model === model));
    const places = [
      ...this.findPlacesOfContext(),
      ...shown.map(({ model }) => ({ path: '/', model })),
      ...shown,
      ...(isShown ? [] : record),
    ];
    const header = this.findModelOfHeader();
    const isOfHeader = header && !places.some(({ model }) => providerOf.has(model));
    return isOfHeader ? [...places, { path: '/', model: header }] : places;
  }

  private findModelOfHeader(): Model | undefined {
    return this.card.getCardHeader()?._link.getDataModel();
  }

  private findPlacesOfContext(): Place[] {
    const record = this.control.getBindingContext();
    return record ? [{ path: `${record.getPath()}/`, model: record.getModel() }] : [];
  }

  findPlacesOfData(): Place[] {
    return this.locate(
      TypedValue.PROPERTIES.flatMap((name) => this.control.getBindingInfo(name)?.parts ?? []),
    );
  }

  /** What is no data, such as a parameter of the card, belongs to all records. */
  private locate(parts: (BindingPart | string)[]): Place[] {
    const { control } = this;
    return parts.flatMap((part) => {
      if (typeof part !== 'object' || part.path === undefined) {
        return [];
      }
      const model = control.getModel(part.model);
      const path = model?.resolve(part.path, control.getBindingContext(part.model));
      return model && path !== undefined && !this.isOfCard(model) ? [{ path, model }] : [];
    });
  }

  private isOfCard(model: Model): boolean {
    return Object.values<Model>(this.card._models.internal).includes(model);
  }
}

export default TypedValue;

const partsOfForms = new WeakMap<object, BindingPart[]>();

/** Each field asks for them with all new data, and a form can have thousands of options. */
function partsOf(form: object = {}): BindingPart[] {
  let parts = partsOfForms.get(form);
  if (!parts) {
    parts = BindingHelper.getParts(form);
    partsOfForms.set(form, parts);
  }
  return parts;
}

function partsSentBy(card: Card): BindingPart[] {
  const { submit } = card._processing.getConfiguration().actionHandlers ?? {};
  return BindingHelper.getParts(
    BindingHelper.createBindingInfos(submit, card.getBindingNamespaces()),
  );
}

function readsForm(model: Model): boolean {
  return !!providerOf.get(model)?.readsForm();
}

function hasId(ids: unknown[]): boolean {
  return ids.some((id) => (id ?? undefined) !== undefined);
}
