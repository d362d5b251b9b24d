/**
 * The inputs of an object card. It keeps the card's model "form" equal to their values, and its model
 * "messages" equal to what their validations find.
 */
import deepEqual from '../../../base/util/deepEqual.ts';
import type { InputBase } from '../../../m/InputBase.ts';
import type { Event } from '../../base/Event.ts';
import focusedElement from '../../core/element/focusedElement.ts';
import type { JSONModel } from '../../model/json/JSONModel.ts';
import type { Model } from '../../model/Model.ts';
import type { FormFieldValue } from '../cards/parts.ts';
import type { Bindable } from '../manifest.ts';
import type { Card } from '../widgets/Card.ts';
import BindingHelper from './BindingHelper.ts';
import cardLog from './cardLog.ts';
import { FormField } from './form/FormField.ts';
import type { FieldState, FormControl, FormItem, MessageRecord } from './form/formTypes.ts';
import recordIds from './form/recordIds.ts';
import { TypedValue } from './form/TypedValue.ts';
import toFieldValue from './form/toFieldValue.ts';
import unshownValues from './form/unshownValues.ts';
import providerOf from './providerOf.ts';
import Utils from './Utils.ts';

export class Form {
  /** Whoever draws the card has yet to read this record, and shows none or another. */
  isUnread = true;

  private readonly card: Card;
  private readonly fields = new Map<string, FormField>();
  private isRefreshDue = false;

  constructor(card: Card) {
    this.card = card;
    card.attachEvent('_ready', this.refresh, this);
  }

  /** The event is that by which the control tells of the user's edits. */
  addControl(eventName: 'change' | 'liveChange', control: FormControl, item: FormItem): void {
    const { id } = item;
    if (!id || typeof id === 'object') {
      cardLog.error('Each input control must have an ID.');
    } else if (this.fields.has(id)) {
      cardLog.error(`Duplicate form control ID - '${id}'`);
    } else {
      const field = new FormField(control, item, this.card);
      this.fields.set(id, field);
      control.attachEvent(eventName, () => {
        unshownValues.delete(control);
        this.validateAndUpdate(id, field);
      });
      if (eventName === 'liveChange') {
        // the type of a number reads the text only once the field is left
        control.attachEvent('change', () => this.validate([field]));
      }
      control.attachEvent('_change', this.onPropertyChange, this);
    }
  }

  /** The value for the `required` of the item's control. */
  getRequiredValidationValue({ validations = [] }: FormItem): Bindable<boolean> {
    return BindingHelper.formattedProperty(
      validations.map((entry) => entry.required),
      (...flags) => flags.some(Utils.toFlag),
    );
  }

  /** As if the user had entered it. Data that fits no field is logged, and changes nothing. */
  setControlValue(data: FormFieldValue | null | undefined): void {
    const field = data && this.findField(data);
    if (field) {
      field.setValue(data);
      this.validateAndUpdate(data.id, field);
    }
  }

  /**
   * Runs a change that brings new data into the model. What has been typed stays where the data is that of
   * the same record, as it is if the same request has brought it.
   */
  takeData(model: JSONModel, isRepeated: boolean, change: () => void, isLost = false): void {
    const isPicked = isLost || !!providerOf.get(model)?.isLeavingRecord();
    const tellOfLeft = isPicked ? undefined : this.holdTyped();
    const held = Array.from(this.fields.values(), (field) => {
      return [field, field.typed.hold(model, isRepeated)] as const;
    });
    const restoreSelection = holdSelection();
    try {
      change();
    } finally {
      const changed = held.filter(([, release]) => !release());
      this.fillPicked();
      for (const [field] of changed) {
        field.showsFinding = !!field.typed.findPending();
      }
      if (changed.length > 0) {
        this.isUnread = true;
        // a choice that has come back is read by texts and requests, and the card may be ready already
        this.refresh();
        tellOfLeft?.(changed.map(([field]) => field));
      }
      restoreSelection();
    }
  }

  /** Runs a change that takes the data out of the model. What has been typed comes back with its record. */
  clearData(model: JSONModel, change: () => void): void {
    this.takeData(model, false, change, true);
  }

  /** Whether a changed filter is to bring another record. What is typed until then would be kept for this one. */
  isBeingLeft(): boolean {
    return [...this.fields.values()].some(({ typed }) => typed.isBeingLeft());
  }

  /** Whether it would be submitted with gaps where the server has values. */
  lacksData(): boolean {
    return [...this.fields.values()].some(({ typed }) => typed.isMissing());
  }

  /** Those that have the record of the form, where that is known by an id. */
  findRecordModels(): Model[] {
    const [field] = this.fields.values();
    return field?.typed.findRecord().map(({ model }) => model) ?? [];
  }

  /** Of the records that the fields belong to at the moment, if any is known by one. */
  findRecordIds(): unknown[] | undefined {
    const ids = [...this.fields.values()].flatMap(({ typed }) => typed.findRecordIds());
    return recordIds.areKnown(ids) ? ids : undefined;
  }

  /** The data of the model gets what is in those fields that don't change it themselves. */
  writeData(model: Model): void {
    for (const field of this.fields.values()) {
      field.writeData(model);
    }
  }

  /** What has been typed and not submitted, as another form of the same fields takes it. */
  getTypedValues(): FormFieldValue[] {
    return [...this.fields].flatMap(([id, { kind, typed }]) => {
      const pending = typed.findPending();
      return pending ? [toFieldValue(id, kind.describe(pending.value))] : [];
    });
  }

  /** Whether something is typed that no data shows: it is added to the record, and replaces nothing there. */
  hasAddition(): boolean {
    return [...this.fields.values()].some(({ typed }) => !typed.showsData() && typed.findPending());
  }

  /** What was typed in a copy of the card goes on here, each text with its record. */
  adopt(copy: Form): void {
    for (const [id, { typed }] of copy.fields) {
      this.fields.get(id)?.typed.adopt(typed);
    }
    this.refresh();
  }

  /** The user sends it as it is, or a copy of it; the answer is to be called once the server has taken that. */
  submit(sender: Form = this): () => void {
    const settling = Array.from(this.fields, ([id, { typed }]) =>
      typed.submit(sender.fields.get(id)?.typed),
    );
    return () => {
      // a form that has ended has no values
      for (const settle of this.hasControls() ? settling : []) {
        settle();
      }
    };
  }

  /** Follows the card's data. Nothing is validated before all of that is there. */
  refresh(): void {
    const former = this.card._models.internal.form.getData();
    for (const [id, { typed }] of this.fields) {
      typed.noteSteps(former[id]);
    }
    if (this.card.isReady()) {
      this.validateControls(false);
    } else {
      this.updateModel();
    }
  }

  updateModel(): void {
    this.fillPicked();
    const { form } = this.card._models.internal;
    const values = Array.from(this.fields, ([id, field]) => [id, field.getValue()]);
    write(form, Object.fromEntries(values));
  }

  /**
   * With the flag, the form is about to be submitted: all fields show their findings, and one that shares its
   * value with another has what was typed there a moment ago.
   */
  validateControls(showsFindings: boolean): void {
    const fields = [...this.fields.values()];
    for (const field of showsFindings ? fields : []) {
      field.updateBoundModels();
    }
    const quiet = fields.filter((field) => !field.showsFinding);
    this.validate(showsFindings ? fields : []);

    // the model has had these findings all along, so it tells of no change
    if (showsFindings && quiet.some((field) => field.finding)) {
      this.card._reportChange();
    }
  }

  /** Nothing for an item that is no field of this form. */
  resolveControl({ id }: FormItem): FieldState {
    const field = id ? this.fields.get(id) : undefined;
    if (!field) {
      return {};
    }
    const { finding, showsFinding, kind } = field;
    return {
      ...kind.describe(field.getValue()),
      ...(finding && showsFinding && { valueState: { ...finding } }),
    };
  }

  hasControls(): boolean {
    return this.fields.size > 0;
  }

  /** The card's next content must not submit these values, nor be held back by these errors. */
  destroy(): void {
    this.card.detachEvent('_ready', this.refresh, this);
    this.fields.clear();
    this.isRefreshDue = false;
    if (!this.card._bIsBeingDestroyed) {
      this.validateControls(false);
    }
  }

  /**
   * Who has picked no other record doesn't know that this one has gone, with what was typed for it. The answer is to be
   * called with the fields that have lost theirs, and tells of what is still to be sent.
   */
  private holdTyped(): (left: FormField[]) => void {
    const { card } = this;
    const content = card.getBaseContent();
    const typed = [...this.fields.values()].filter((field) => field.typed.findPending());
    const isToSend = !!card._processing.getConfiguration().actionHandlers?.submit;
    const form = typed.length > 0 && isToSend ? content?.describeForm() : undefined;

    return (left) => {
      const texts = typed
        .filter((field) => left.includes(field))
        .map((field) => field.typed.followPutAway());
      // it may be on its way
      card._outbox.whenEmpty(() => {
        if (form && card.getBaseContent() === content && texts.some((isPutAway) => isPutAway())) {
          // without an id, the one that has come instead would pass for it by the same filters
          content?._unsentForms.add({ ...form, id: form.id ?? { filters: form.filters } });
        }
      });
    };
  }

  /** For each text and field that shows something of a picked record, such as its phone, and for what goes out. */
  private fillPicked(): void {
    const fields = [...this.fields.values()];
    const findPlaces = ({ typed }: FormField) => typed.findPlacesOfData();
    const typed = fields.filter((field) => field.typed.findPending()).flatMap(findPlaces);
    const shown = fields.flatMap(findPlaces);
    for (const field of fields) {
      field.fillPicked(typed, shown);
    }
  }

  private findField(data: FormFieldValue): FormField | undefined {
    const field = this.fields.get(data.id);
    const gap = field?.kind.findGap?.(data);

    if (!data.id) {
      cardLog.error("Form control data is missing property 'id'.");
    } else if (!field) {
      cardLog.error(`Form control with ID - '${data.id}' does not exist.`);
    } else if (gap) {
      cardLog.error(`Form data for control ID - '${data.id}' ${gap}`);
    } else {
      return field;
    }
    return undefined;
  }

  /** The app is answered also where the value is the one that the field had. */
  private validateAndUpdate(id: string, field: FormField): void {
    field.typed.note(this.card._models.internal.form.getData()[id]);
    field.updateBoundModels();
    this.validate([field]);
    if (this.getTypedValues().length === 0) {
      // what was refused has been taken back
      const content = this.card.getBaseContent();
      content?._unsentForms.forget(content.describeForm());
    }
    this.card._reportChange();
  }

  /**
   * The given fields show from now on what is wrong with them. The rules of any field, and whether it is
   * there, may be bound to the values, which go first.
   */
  private validate(speaking: FormField[]): void {
    this.updateModel();
    for (const field of this.fields.values()) {
      field.validate(speaking.includes(field));
    }

    const records = [...this.fields].flatMap(([id, { finding }]): MessageRecord[] =>
      finding ? [{ ...finding, bindingPath: `/${id}` }] : [],
    );
    write(this.card._models.internal.messages, {
      hasErrors: records.some(({ type }) => type === 'Error'),
      hasWarnings: records.some(({ type }) => type === 'Warning'),
      records,
    });
  }

  /** A field may be bound to any model of the card, also to one that its content doesn't hear of. */
  private async onPropertyChange(event: Event<{ name: string }, FormControl>): Promise<void> {
    const name = event.getParameter('name');
    if (TypedValue.PROPERTIES.includes(name) && event.getSource().isPropertyBeingUpdated(name)) {
      this.isRefreshDue = true;
      await Promise.resolve();
      if (this.isRefreshDue) {
        this.isRefreshDue = false;
        this.refresh();
      }
    }
  }
}

export default Form;

/** A text that gives way to the new data, and comes back, has its caret at the end: the next key would go there. */
function holdSelection(): () => void {
  const element = focusedElement() as InputBase | undefined;
  if (!element?.isA('kaw.m.InputBase')) {
    return () => {};
  }
  const text = element.getDOMValue();
  const selection = element.getFocusInfo();
  return () => {
    // where nothing has moved, an input method may be composing a word
    if (element.getDOMValue() === text && !deepEqual(element.getFocusInfo(), selection)) {
      element.selectText(selection.selectionStart, selection.selectionEnd);
    }
  };
}

/** Each change of these models costs the app a manifest. */
function write(model: JSONModel, data: object): void {
  if (!deepEqual(model.getData(), data)) {
    model.setData(data);
  }
}
