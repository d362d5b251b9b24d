import Log from '../base/Log.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import EnabledPropagator, { type PropagatesEnabled } from '../ui/core/EnabledPropagator.ts';
import type { ValueState } from '../ui/core/library.ts';
import MessageMixin from '../ui/core/message/MessageMixin.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import { TypedEntry } from './input/TypedEntry.ts';
import { NumericInput } from './NumericInput.ts';
import StepInputRenderer from './StepInputRenderer.ts';
import decimals from './shared/decimals.ts';
import { NumberText } from './stepInput/NumberText.ts';
import { StepButtons } from './stepInput/StepButtons.ts';
import { StepKeys } from './stepInput/StepKeys.ts';
import stepInputMetadata from './stepInput/stepInputMetadata.ts';
import steps from './stepInput/steps.ts';
import verifyValue from './stepInput/verifyValue.ts';

const MOST_DECIMALS = 20;

export interface StepInput extends PropagatesEnabled {}

/**
 * A number that is typed, or changed in steps. Steps stay within the limits; a typed number outside
 * them is committed as it is, and flagged.
 */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the propagator below adds the members
export class StepInput extends Control {
  static {
    declareClass(this, 'kaw.m.StepInput', {
      metadata: stepInputMetadata,
      renderer: StepInputRenderer,
    });
    EnabledPropagator.call(this.prototype);
    MessageMixin.call(this.prototype);
  }

  constructor(...args: Arguments<StepInput>) {
    super(...args);
  }

  declare _field: NumericInput;
  declare _text: NumberText;
  declare _buttons: StepButtons;
  declare _keys: StepKeys;
  /** What the field shows after typing or stepping, before it is committed. */
  declare _workingValue: number;
  declare _needsVerification: boolean;
  /** The application has set the value state, and verification leaves it until it sets a value. */
  declare _isValueStatePreset: boolean;
  /** What verification has found. */
  declare _problem: string;
  /** Whoever hears of failed inputs has been told of the committed one. */
  declare _hasReported: boolean;
  /** The user has left a text that is no number. It stays, as an error, until the field shows a number. */
  declare _isUnreadable: boolean;

  override init(): void {
    this._workingValue = 0;
    this._needsVerification = false;
    this._isValueStatePreset = false;
    this._problem = '';
    this._hasReported = false;
    this._isUnreadable = false;
    this._text = new NumberText(0);
    this._field = new NumericInput(this.getId('input'), {
      change: () => this._onFieldChange(),
      liveChange: () => this._keys.restrictDecimals(),
    });
    this._field._typedEntry = new TypedEntry(this, {
      finish: () => this._finish(),
      drop: () => {
        // whoever still holds a button would go on with the entry that comes here
        this._buttons.stop();
        this._show(this.getValue());
      },
    });
    this.setAggregation('_input', this._field);
    this._buttons = new StepButtons(this);
    this._keys = new StepKeys(this);
    this.addDelegate(this._keys.delegate);
  }

  override exit(): void {
    this._buttons.destroy();
    this._keys.destroy();
  }

  /** What is no number stands for 0, or for the limit that is nearest to that. */
  setValue(value: number | string | null | undefined): this {
    const number = value === null || value === '' ? Number.NaN : Number(value);
    const accepted = Number.isFinite(number) ? number : steps.limit(this, 0);
    const isFromModel = this.isPropertyBeingUpdated('value');
    this._isValueStatePreset &&= this._bIsBeingCreated;
    if (isFromModel && this._field._isEdited() && this._field._hasFocus()) {
      // what the user is typing goes on, and counts when it is complete
      this._field.setLastValue(this._text.format(accepted));
      // when that is the same number, the text no longer counts as typed
      this._workingValue = accepted;
      return this.setProperty('value', accepted);
    }
    if (isFromModel) {
      this._field._keepAllSelected(() => this._accept(accepted));
    } else {
      this._accept(accepted);
    }
    return this;
  }

  override _bindProperty(...args: Parameters<Control['_bindProperty']>): void {
    super._bindProperty(...args);
    this._field._typedEntry.watch(args[0]);
  }

  override updateProperty(name: string): void {
    this._field._typedEntry.update(name, () => super.updateProperty(name));
  }

  override updateModelProperty(name: string, value: unknown, oldValue: unknown): void {
    this._field._typedEntry.save(name, value, () =>
      super.updateModelProperty(name, value, oldValue),
    );
  }

  setValueState(state: ValueState | null | undefined): this {
    this._problem = '';
    this._isValueStatePreset = !!state && state !== 'None';
    return this.setProperty('valueState', state);
  }

  setDisplayValuePrecision(precision: number | null | undefined): this {
    const given = precision ?? 0;
    const isValid = Number.isInteger(given) && given >= 0 && given <= MOST_DECIMALS;
    if (!isValid) {
      Log.warning(
        `${this}: ValuePrecision (${precision}) is not correct. It should be a number between 0 and 20! Setting the default ValuePrecision:0.`,
      );
    }
    this._text = new NumberText(isValid ? given : 0);
    return this.setProperty('displayValuePrecision', this._text.precision);
  }

  override getFocusDomRef(): HTMLElement | null {
    return this._field.getFocusDomRef();
  }

  override getIdForLabel(): string {
    return this._field.getIdForLabel();
  }

  /** The row of a list that moves loses the focus only for a moment, of which nothing is told here. */
  override onkawfocusleave({ relatedControlId }: ControlEvent): void {
    const next = relatedControlId ? document.getElementById(relatedControlId) : null;
    if (!this.getDomRef()?.contains(next) && this._isChangeable()) {
      this._onFieldChange();
      // the same press may save, and asks for what is wrong before the next rendering
      this._verify();
    }
  }

  /** What is being typed stays, with the new separator. */
  onlocalizationChanged(): void {
    const { _field: field, _text: former } = this;
    this._text = new NumberText(former.precision);
    if (field._isEdited()) {
      field.setLastValue(this._text.format(this.getValue()));
      field.updateDomValue(field.getDOMValue().replace(former.separator, this._text.separator));
    } else {
      this._show(this._workingValue);
    }
  }

  override onBeforeRendering(): void {
    const field = this._field;
    // the row of a list that moves has left the document
    const isTyped = field._getInner() ? field._isEdited() : field._bCheckDomValue;
    if (!isTyped && !this._isUnreadable) {
      this._show(this._workingValue);
    }
    this._verify();
    field.setEditable(this.getEditable()).setEnabled(this.getEnabled());
    field.setTextAlign(this.getTextAlign()).setPlaceholder(this.getPlaceholder());
    field.setDescription(this.getDescription()).setFieldWidth(this.getFieldWidth());
    field.setValueState(this.getValueState()).setTooltip(this.getTooltip_AsString());
    field.setValueStateText(this._problem || this.getValueStateText());
    this._buttons.update();
    this._keys.stopWheel();
  }

  override onAfterRendering(): void {
    this._keys.startWheel();
  }

  _getInput(): NumericInput {
    return this._field;
  }

  _isChangeable(): boolean {
    return this.getEnabled() && this.getEditable();
  }

  /** Moves the working number by a count of steps, from what the user has typed. Fires nothing. */
  _step(count: number): void {
    this._field._typedEntry.note();
    this._takeUpTyped();
    this._show(steps.move(this, this._workingValue, count));
    // as if the number had been typed
    this._field.setLastValue(this._text.format(this.getValue()));
  }

  _commit(): void {
    const value = this._workingValue;
    const isChanged = value !== this.getValue();
    this._accept(value);
    this._needsVerification ||= isChanged;
    // listeners look for the record at the context of the field, where another one may have come
    if (isChanged && !this._field._typedEntry.isSaving()) {
      this.fireChange({ value });
    }
    this._field._typedEntry.forget();
  }

  /** A text that is no number waits for a better one, unless its entry has gone to another place. */
  _finish(): void {
    if (this._takeUpTyped() || this._field._typedEntry.isSaving()) {
      this._commit();
    } else {
      this._isUnreadable = true;
      this._verifyAnew();
    }
  }

  /** Whoever has heard of a problem hears that it is over, and then what is found now. */
  _verifyAnew(): void {
    if (this._hasReported) {
      this._hasReported = false;
      this.fireEvent('validationSuccess', { element: this, property: 'value' }, false, true);
    }
    this._needsVerification = true;
    this.invalidate();
  }

  _verify(): void {
    if (this._needsVerification && !this._isValueStatePreset) {
      this._needsVerification = false;
      verifyValue(this);
    }
  }

  /** A text that is no number leaves the working number as it is, and answers false: a German "1.25" is none. */
  _takeUpTyped(): boolean {
    const text = this._field.getValue();
    const typed = text ? this._text.parse(text) : steps.limit(this, 0);
    if (!Number.isFinite(typed)) {
      this._keys.refuse();
      return false;
    }
    if (text !== this._text.format(this._workingValue)) {
      const count = Math.max(this._text.precision, decimals.countOf(this.getValue()));
      this._workingValue = Math.round(typed * 10 ** count) / 10 ** count;
    }
    return true;
  }

  _onFieldChange(): void {
    if (this._buttons.isHeld()) {
      this._takeUpTyped();
    } else {
      this._finish();
    }
  }

  _accept(value: number): void {
    if (this._problem || this._hasReported) {
      this._verifyAnew();
    }
    this._show(value);
    this.setProperty('value', value);
  }

  _show(value: number): void {
    this._isUnreadable = false;
    this._workingValue = value;
    this._field.setValue(this._text.format(value))._announceValue(value);
    this._buttons.update();
  }
}
export default StepInput;
