import deepClone from '../../../../base/util/deepClone.ts';
import type { ManagedObject } from '../../../base/ManagedObject.ts';
import { Control } from '../../../core/Control.ts';
import { Lib } from '../../../core/Lib.ts';
import idOf from '../../../model/idOf.ts';
import type { JSONModel } from '../../../model/json/JSONModel.ts';
import type { Model } from '../../../model/Model.ts';
import type { FormFieldValue } from '../../cards/parts.ts';
import pickedRecords from '../../model/pickedRecords.ts';
import type { Card } from '../../widgets/Card.ts';
import BindingHelper from '../BindingHelper.ts';
import BindingResolver from '../BindingResolver.ts';
import cardLog from '../cardLog.ts';
import { DataFeed } from '../DataFeed.ts';
import type { Finding, FormControl, FormItem, ValidationEntry } from './formTypes.ts';
import kindOf, { type FieldKind } from './kindOf.ts';
import { type Place, TypedValue } from './TypedValue.ts';
import type { Rule } from './validationRules.ts';

const EXTENSION_PREFIX = 'extension.';

/** One input of a form: its value, and what is wrong with it. */
export class FormField {
  readonly kind: FieldKind;
  readonly typed: TypedValue;
  /** Of the last validation. */
  finding: Finding | undefined;
  /** A field keeps quiet until it has been edited, or the form submitted. */
  showsFinding = false;

  private readonly control: FormControl;
  private readonly item: FormItem;
  private readonly card: Card;

  constructor(control: FormControl, item: FormItem, card: Card) {
    this.kind = kindOf(control);
    this.typed = new TypedValue(control, this.kind, card, String(item.id));
    this.control = control;
    this.item = item;
    this.card = card;
  }

  getValue(): unknown {
    return this.kind.read(this.control);
  }

  setValue(data: FormFieldValue): void {
    this.kind.write(this.control, data, this.card);
  }

  /** A model that an edit is written back to would tell of that later, at the cost of a second manifest. */
  updateBoundModels(): void {
    for (const name of TypedValue.PROPERTIES) {
      DataFeed.write(() => this.control.getBinding(name)?.getModel()?.checkUpdate());
    }
  }

  /** A day or a duration is shown by way of a formatter, so its edits change no data until this. */
  writeData(model: Model): void {
    const { control, item, kind } = this;
    const [part, ...others] = BindingHelper.getParts(item.value);
    const isOfModel = !!part && others.length === 0 && control.getModel(part.model) === model;
    const path = isOfModel && model.resolve(part.path, control.getBindingContext(part.model));
    if (kind.toData && path) {
      (model as JSONModel).setProperty(path, kind.toData(this.getValue(), model.getProperty(path)));
    }
  }

  /**
   * Who picks the customer of an order by the id changes only that in the data, where all else is still that of the one
   * before. The picked entry has the rest, but for what has been typed. What it lacks, such as the phone, is empty until
   * the data comes anew; in a field it is up to the user, unless other entries have it.
   */
  fillPicked(typed: Place[], shown: Place[]): void {
    const place = this.typed.findPlacesOfData().find(({ path }) => /.\/id$/i.test(path));
    const owner = place?.path.slice(0, place.path.lastIndexOf('/'));
    const record = place?.model.getProperty(owner!);
    const picked = pickedRecords.get(record);
    const id = toKey(record);
    const isPicked = !!picked && !!this.kind.readEntry && picked.filledFor !== id;
    if (!place || !isPicked || this.hasEntriesIn(place.model, owner!)) {
      return;
    }

    const { former } = picked;
    const entry = id === toKey(former) ? former : this.kind.readEntry?.(this.control);
    if (!entry && id) {
      // the entries have yet to come
      return;
    }
    // where nobody was picked before, what else is there is about nobody, as the day of a new order
    const rest: Record<string, unknown> = { ...(toKey(former) ? undefined : former), ...entry };
    const told = this.kind.listMembers?.(this.control);
    for (const name of Object.keys({ ...record, ...rest })) {
      const kept = [place, ...(told?.has(name) ? typed : shown)];
      const isKept = kept.some(
        ({ model, path }) => model === place.model && `${path}/`.startsWith(`${owner}/${name}/`),
      );
      if (!isKept) {
        // what is corrected there must not change the entry, which others can pick
        record[name] = deepClone(rest[name], 100) ?? null;
      }
    }
    picked.filledFor = id;
    this.updateBoundModels();
  }

  /** A record that holds the entries describes the field, and is none of them. */
  private hasEntriesIn(model: Model, owner: string): boolean {
    const entries = this.control.getBinding('items');
    return entries?.getModel() === model && !!entries.getResolvedPath()?.startsWith(`${owner}/`);
  }

  validate(showsFinding: boolean): void {
    this.showsFinding ||= showsFinding;
    this.finding = this.isShown() ? (this.checkBuiltIn() ?? this.checkEntries()) : undefined;

    const shown = this.showsFinding ? this.finding : undefined;
    this.control.setValueState(shown?.type ?? 'None').setValueStateText(shown?.message ?? '');
  }

  /** Nobody can fill in a field that isn't shown, or that stands in a group that isn't. */
  private isShown(): boolean {
    let control: ManagedObject | null = this.control;
    while (control instanceof Control && !control.isA('kaw.ui.integration.cards.BaseContent')) {
      if (!control.getVisible()) {
        return false;
      }
      control = control.getParent();
    }
    return true;
  }

  private checkBuiltIn(): Finding | undefined {
    if (!this.kind.isGarbled?.(this.control)) {
      return undefined;
    }
    const message = Lib.getResourceBundleFor('kaw.ui.core').getText('VALUE_STATE_ERROR');
    return { type: 'Error', message };
  }

  /** The first rule that fails, in the manifest's order; those that hold the form back go first. */
  private checkEntries(): Finding | undefined {
    const findings = this.findFailures();
    return findings.find(({ type }) => type === 'Error') ?? findings[0];
  }

  private findFailures(): Finding[] {
    const { control, item } = this;
    const path = control.getBindingContext()?.getPath();
    const value = this.getValue();

    // bindings that lead nowhere check nothing
    const entries = BindingResolver.resolveValue(item.validations ?? [], control, path, true);
    return [entries]
      .flat()
      .filter(Boolean)
      .flatMap((entry) =>
        Object.entries(entry).flatMap(([name, parameter]) => {
          const rule =
            name === 'validate' ? this.findExtensionRule(parameter) : this.kind.rules.get(name);
          // a damaged manifest can have an object there that has no text
          const limit = typeof parameter === 'object' ? '' : parameter;
          return rule && !isMet(rule, value, parameter, control)
            ? [toFinding(entry, this.card.getTranslatedText(rule.textKey, [limit]))]
            : [];
        }),
      );
  }

  private findExtensionRule(reference: unknown): Rule<unknown> | undefined {
    const extension = this.card.getExtension();
    const name = String(reference).slice(EXTENSION_PREFIX.length);
    const validate: unknown = extension && Reflect.get(extension, name);

    if (!String(reference).startsWith(EXTENSION_PREFIX)) {
      cardLog.error("Validation function should start with 'extension'.");
    } else if (!extension) {
      cardLog.error('Extension is not defined.');
    } else if (typeof validate !== 'function') {
      cardLog.error('No such function.', name);
    } else {
      const isMet = (value: unknown, parameter: unknown) =>
        validate.call(extension, value, parameter);
      return { isMet, textKey: 'CARD_FORM_INVALID' };
    }
    return undefined;
  }
}

export default FormField;

/** What can't be checked doesn't pass, as with a pattern that is none. */
function isMet(
  rule: Rule<unknown>,
  value: unknown,
  parameter: unknown,
  control: FormControl,
): boolean {
  try {
    return rule.isMet(value, parameter, control);
  } catch (error) {
    cardLog.error('A validation of the form has failed', error);
    return false;
  }
}

function toFinding({ type, message }: ValidationEntry, ruleText: string): Finding {
  const isMild =
    type === 'Warning' || type === 'Information' || type === 'Success' || type === 'None';
  return { type: isMild ? type : 'Error', message: message ? String(message) : ruleText };
}

/** What is picked is a text, also where the service has numbers. */
function toKey(record: unknown): string {
  return String(idOf(record) ?? '');
}
