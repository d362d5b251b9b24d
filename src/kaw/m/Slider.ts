import Localization from '../base/i18n/Localization.ts';
import Log from '../base/Log.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import type { EventDelegate } from '../ui/core/Element.ts';
import EnabledPropagator, { type PropagatesEnabled } from '../ui/core/EnabledPropagator.ts';
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import ResizeHandler from '../ui/core/ResizeHandler.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { PropertyBinding } from '../ui/model/PropertyBinding.ts';
import { ResponsiveScale } from './ResponsiveScale.ts';
import SliderRenderer from './SliderRenderer.ts';
import decimals from './shared/decimals.ts';
import getText from './shared/getText.ts';
import { SliderInput } from './slider/SliderInput.ts';
import type { SliderTooltips } from './slider/SliderTooltips.ts';
import sliderMetadata from './slider/sliderMetadata.ts';
import './library.ts';

export interface Slider extends PropagatesEnabled {}

/** Picks a number between two limits, in steps from the lower one. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the propagator below adds the members
export class Slider extends Control {
  static {
    declareClass(this, 'kaw.m.Slider', { metadata: sliderMetadata, renderer: SliderRenderer });
    EnabledPropagator.call(this.prototype);
  }

  constructor(...args: Arguments<Slider>) {
    super(...args);
  }

  declare _input: SliderInput;
  declare _tooltips: SliderTooltips | undefined;
  declare _resizeId: string | undefined;
  /** Its place among the handles. */
  declare _usedHandle: number;
  /** The values are being brought onto the steps, without a move of the user's. */
  declare _isSettling: boolean;
  /** By property: what stands there for a value from a model that the limits or the steps don't have. */
  declare _substitutes: Record<string, number | undefined>;

  override init(): void {
    this._usedHandle = 0;
    this._isSettling = false;
    this._substitutes = {};
    this._input = new SliderInput(this);
    this.addDelegate(this._getInputDelegate());
    for (const key of this._getHandleLabelKeys()) {
      this.addAggregation('_handlesLabels', new InvisibleText({ text: getText(key) }));
    }
  }

  override exit(): void {
    ResizeHandler.deregister(this._resizeId);
    this._input.destroy();
    this._tooltips?.destroy();
  }

  /** Fires nothing. */
  stepUp(count = 1): this {
    return this.setValue(this._snap(this.getValue() + count * this._getStep()));
  }

  stepDown(count = 1): this {
    return this.stepUp(-count);
  }

  /** By default with the decimals that values on the steps can have. */
  toFixed(value: number, digits = decimals.countOf(this._getStep(), this.getMin())): string {
    return value.toFixed(digits);
  }

  getDecimalPrecisionOfNumber(value: number): number {
    return decimals.countOf(value);
  }

  // handles

  /** One for each handle, from the lowest. */
  _getValues(): number[] {
    return [this.getValue()];
  }

  _setValues([value]: number[], suppressInvalidate?: boolean): void {
    this.setProperty('value', value, suppressInvalidate);
  }

  _getHandleIds(): string[] {
    return [this.getId('handle')];
  }

  _getHandleLabelKeys(): string[] {
    return ['SLIDER_HANDLE'];
  }

  /** What "change" and "liveChange" carry. */
  _getEventParameters(): { value: number; range?: number[] } {
    return { value: this.getValue() };
  }

  /** A move of the user's. No handle passes another. Answers whether it has moved. */
  _moveHandle(index: number, wanted: number): boolean {
    const values = this._getValues();
    const [lowest = -Infinity, highest = Infinity] = [values[index - 1], values[index + 1]];
    const value = Math.min(Math.max(this._snap(wanted), lowest), highest);
    if (value === values[index]) {
      return false;
    }
    values[index] = value;
    this._setValues(values);
    this._tooltips?.update();
    this.fireLiveChange(this._getEventParameters());
    return true;
  }

  /** A move that is complete in itself, as that by a key. */
  _commitHandle(index: number, wanted: number): void {
    if (this._moveHandle(index, wanted)) {
      this.fireChange(this._getEventParameters());
    }
  }

  _fireChangeAndLiveChange(): void {
    const parameters = this._getEventParameters();
    this.fireChange(parameters);
    this.fireLiveChange(parameters);
  }

  /** A variant with gestures of its own answers the handlers that it keeps. */
  _getInputDelegate(): EventDelegate {
    return this._input.delegate;
  }

  /** The handle that was used last has the focus again after a rendering. */
  override getFocusDomRef(): HTMLElement | null {
    return document.getElementById(this._getHandleIds()[this._usedHandle]);
  }

  // values and positions

  /** Answers true, with a warning, for limits that leave no room for a value. */
  _validateProperties(): boolean {
    const isWrong = this.getMin() >= this.getMax();
    if (isWrong) {
      Log.warning(`The min ${this.getMin()} of ${this} is not below its max ${this.getMax()}`);
    }
    return isWrong;
  }

  _getStep(): number {
    return this.getStep() > 0 ? this.getStep() : 1;
  }

  /** The nearest value on the steps. The upper limit can be reached also where it is off them. */
  _snap(value: number): number {
    const [min, max, step] = [this.getMin(), this.getMax(), this._getStep()];
    const onStep = Number(this.toFixed(min + Math.round((value - min) / step) * step));
    return Math.max(min, value >= max ? max : Math.min(onStep, max));
  }

  _getPercentOfValue(value: number): number {
    const range = this.getMax() - this.getMin();
    return range > 0 ? decimals.round(((value - this.getMin()) / range) * 100, 10) : 0;
  }

  _getValueOfPercent(percent: number): number {
    return this.getMin() + (percent * (this.getMax() - this.getMin())) / 100;
  }

  /** The side from which positions are measured. */
  _getStartSide(): 'left' | 'right' {
    return Localization.getRTL() ? 'right' : 'left';
  }

  // texts

  _getUsedScale(): ResponsiveScale | null {
    if (!this.getEnableTickmarks()) {
      return null;
    }
    if (!this.getScale() && !this.getAggregation('_defaultScale')) {
      this.setAggregation('_defaultScale', new ResponsiveScale(), true);
    }
    return this.getScale() ?? this.getAggregation('_defaultScale');
  }

  /** The label that the scale has for a value; but for tick marks, that of a custom tooltip goes first. */
  _formatValueByCustomElement(value: string | number, kind?: 'scale'): string {
    const tooltip = kind === 'scale' ? undefined : this.getCustomTooltips()[0];
    const label = tooltip?.getLabel?.(value, this) ?? this._getUsedScale()?.getLabel?.(value, this);
    return String(label ?? value);
  }

  _isElementsFormatterNotNumerical(value: number): boolean {
    return Number.isNaN(Number(this._formatValueByCustomElement(value)));
  }

  // rendering

  /** Only now are the limits and the step all there, in whatever order they were set. */
  override onBeforeRendering(): void {
    this._isSettling = true;
    this._settle();
    this._isSettling = false;
  }

  _settle(): void {
    this._settleProperty('value');
  }

  /** The limits may come later than the value, which then shows as the model has it. */
  _settleProperty(name: 'value' | 'value2'): void {
    const present = this.getProperty(name) as number;
    const given =
      present === this._substitutes[name]
        ? this.getBinding<PropertyBinding>(name)?.getExternalValue()
        : present;
    const value = typeof given === 'number' ? given : present;
    const settled = this._snap(value);
    this._substitutes[name] = settled === value ? undefined : settled;
    this.setProperty(name, settled, true);
  }

  /** To show a record must not change it, where a value lies beyond the limits or between two steps. */
  override updateModelProperty(name: string, value: unknown, oldValue: unknown): void {
    if (!this._isSettling) {
      super.updateModelProperty(name, value, oldValue);
    }
  }

  override onAfterRendering(): void {
    ResizeHandler.deregister(this._resizeId);
    const scale = this._getUsedScale();
    if (scale) {
      this._resizeId = ResizeHandler.register(this, () => scale.handleResize({ control: this }));
      scale.handleResize({ control: this });
    }
    this._tooltips?.update();
  }

  override onfocusin({ target }: ControlEvent): void {
    this._usedHandle = Math.max(this._getHandleIds().indexOf(target.id), 0);
    if (this.getShowAdvancedTooltip()) {
      this._tooltips ??= new (kaw.ui.requireSync('kaw/m/slider/SliderTooltips'))(this);
      this._tooltips.open();
    }
  }

  override onfocusout({ relatedTarget }: ControlEvent): void {
    this._tooltips?.closeUnlessFocused(relatedTarget);
  }

  _getToolbarInteractive(): boolean {
    return true;
  }
}
export default Slider;
