/**
 * What all text fields share. A field knows three values: the property, which its model sees; the last
 * value, against which a change is reported; and the DOM value, which the user sees and edits.
 */
import Log from '../base/Log.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments, Settings } from '../ui/base/declared.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import type { FocusInfo } from '../ui/core/Element.ts';
import EnabledPropagator, { type PropagatesEnabled } from '../ui/core/EnabledPropagator.ts';
import { Icon } from '../ui/core/Icon.ts';
import MessageMixin from '../ui/core/message/MessageMixin.ts';
import Geometry from '../ui/dom/Geometry.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { Context } from '../ui/model/Context.ts';
import InputBaseRenderer from './InputBaseRenderer.ts';
import { FieldValueState, type ValueStateLink } from './input/FieldValueState.ts';
import fieldMetadata from './input/fieldMetadata.ts';
import { OwnTexts } from './input/OwnTexts.ts';
import paperTexts from './input/paperTexts.ts';
import { TypedEntry } from './input/TypedEntry.ts';
import getLabelsOf from './shared/getLabelsOf.ts';
import getText from './shared/getText.ts';
import './library.ts';

/** What "change" carries beside the value. */
export interface ChangeParameters {
  valid?: boolean;
  itemPressed?: boolean;
}

export interface FieldFocusInfo extends FocusInfo {
  cursorPos: number;
  selectionStart: number;
  selectionEnd: number;
}

export interface InputBase extends PropagatesEnabled {}

// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the propagator below adds the members
export class InputBase extends Control {
  static readonly ICON_CSS_CLASS = 'kawMInputBaseIcon';
  static readonly ICON_PRESSED_CSS_CLASS = 'kawMInputBaseIconPressed';

  static {
    declareClass(this, 'kaw.m.InputBase', { metadata: fieldMetadata, renderer: InputBaseRenderer });
    EnabledPropagator.call(this.prototype);
    MessageMixin.call(this.prototype);
    paperTexts();
  }

  constructor(...args: Arguments<InputBase>) {
    super(...args);
  }

  declare _valueState: FieldValueState;
  declare _typedEntry: TypedEntry;
  declare _lastValue: string;
  declare bRenderingPhase: boolean;
  declare _bIsComposingCharacter: boolean;
  /** Listeners hear what the user is typing. */
  declare _isTellingTyped: boolean;
  /** What they have made of a text that is still being composed. */
  declare _composed: { typed: string; value: string } | undefined;
  /** The value, as it was shown, from which the user is typing. None before the first key, and once that is over. */
  declare _typedFrom: string | undefined;
  /** The last change by the user has taken text away. The keys of on-screen keyboards don't tell. */
  declare _isDeleting: boolean;
  /** The DOM value has been changed, by the user or by code, and has to outlast the next rendering. */
  declare _bCheckDomValue: boolean;
  declare _sDomValue: string | undefined;
  declare _ownTexts: OwnTexts;
  /** Where the next key goes, when the rendering begins. */
  declare _caret: FieldFocusInfo;
  /** What was last in the inner element, which may be gone when the next rendering begins. */
  declare _shownValue: string;
  /** What the user is typing wins over what the model gives. On from when that is bound. */
  declare _bPreferUserInteraction: boolean;
  declare _isTakingStep: boolean;
  /** The user is about to type something else than the text that is there, or was before the model emptied the field. */
  declare _isReplacing: boolean;

  override init(): void {
    this._valueState = new FieldValueState(this);
    this._typedEntry = new TypedEntry(this, {
      finish: () => this._finishTyping(),
      drop: () => this._dropTyping(),
    });
    this._ownTexts = new OwnTexts();
    this._lastValue = '';
    this.bRenderingPhase = false;
    this._bIsComposingCharacter = false;
    this._isTellingTyped = false;
    this._typedFrom = undefined;
    this._isDeleting = false;
    this._bCheckDomValue = false;
    this._shownValue = '';
    this._bPreferUserInteraction = false;
    this._isTakingStep = false;
    this._isReplacing = true;
  }

  override exit(): void {
    this._valueState.destroy();
  }

  // values

  getValue(): string {
    return this.getProperty('value');
  }

  /** Moves the last value along: a value from code is no change of the user's. */
  setValue(value: string | null | undefined): this {
    const text = this._getInputValue(this.validateProperty('value', value) as string);
    if (!this._yieldsToUser()) {
      this._typedFrom = undefined;
    }
    // before the property, by which it tells whether the user has typed
    this.updateDomValue(text);
    this.setLastValue(text);
    return this.setProperty('value', text, true);
  }

  override bindProperty(...args: Parameters<Control['bindProperty']>): this {
    this._bPreferUserInteraction ||= TypedEntry.PROPERTIES.includes(args[0]);
    return super.bindProperty(...args);
  }

  override _bindProperty(...args: Parameters<Control['_bindProperty']>): void {
    super._bindProperty(...args);
    this._typedEntry.watch(args[0]);
  }

  override updateProperty(name: string): void {
    this._typedEntry.update(name, () => super.updateProperty(name));
  }

  override updateModelProperty(name: string, value: unknown, oldValue: unknown): void {
    this._typedEntry.save(name, value, () => super.updateModelProperty(name, value, oldValue));
  }

  getLastValue(): string {
    return this._lastValue;
  }

  setLastValue(value: string): this {
    this._lastValue = value;
    // a typed text that is out of view gives way
    this._bCheckDomValue &&= !!this._getInner();
    return this;
  }

  getDOMValue(): string {
    return this._getInner()?.value ?? '';
  }

  setDOMValue(value: string): void {
    const inner = this._getInner();
    if (inner && this._isTellingTyped && this.isComposingCharacter()) {
      this._composed = { typed: inner.value, value };
    } else if (inner) {
      const rest = this._hasFocus() && value !== inner.value ? textAfterCaret(inner) : '';
      inner.value = value;
      this._shownValue = inner.value;
      // before a text that stays, where browsers would put the caret, and the next key, at the end
      if (rest) {
        const caret = findStart(inner.value, rest);
        this.selectText(caret, caret);
      }
    }
    // a subclass may write while it prepares its rendering
    if (this._sDomValue !== undefined) {
      this._sDomValue = value;
    }
  }

  /** The given value, else the DOM value. */
  _getInputValue(value?: string | null): string {
    return value ?? this.getDOMValue();
  }

  /** Shows a value without committing it. */
  updateDomValue(value?: string | null): this {
    const text = this._getInputValue(value);
    if (this._getInner() && text !== this.getDOMValue()) {
      this._bCheckDomValue = true;
      if (this._bPreferUserInteraction) {
        this.handleInputValueConcurrency(text);
      } else {
        this.setDOMValue(text);
      }
    }
    return this;
  }

  /** Shows a value from code, unless it comes from the model while the user types something else. */
  handleInputValueConcurrency(value: string): void {
    const shown = this.getDOMValue();
    const competes = this._hasFocus() && this._isBeingUpdated();
    const isTyping = this._typedFrom !== undefined || shown !== this.getProperty('value');
    if (competes && shown && isTyping) {
      return;
    }
    if (competes) {
      this._keepAllSelected(() => this.setDOMValue(value));
    } else {
      this.setDOMValue(value);
    }
  }

  /** For a text that comes by itself: who has all selected, or came to an empty field, is about to type something else. */
  _keepAllSelected(show: () => void): void {
    const { length } = this.getDOMValue();
    if (length > 0) {
      const { selectionStart, selectionEnd } = this.getFocusInfo();
      this._isReplacing = selectionStart === 0 && selectionEnd === length;
    }
    show();
    if (this._isReplacing && this._hasFocus()) {
      this.selectText(0);
    }
  }

  /** Whether the model is giving the field its text, be it by a key or a date. */
  _isBeingUpdated(): boolean {
    const isUpdated = (name: string) => this.isPropertyBeingUpdated(name);
    return isUpdated('value') || (!this._isTakingStep && TypedEntry.PROPERTIES.some(isUpdated));
  }

  /** For a choice of the user's: the key that a listener gives the model then answers it. */
  _takeStep(step: () => void): void {
    const isWithinStep = this._isTakingStep;
    this._isTakingStep = true;
    try {
      step();
    } finally {
      this._isTakingStep = isWithinStep;
    }
  }

  _getPreferUserInteraction(): boolean {
    return this._bPreferUserInteraction;
  }

  /** The text in the field is the user's, and rendering leaves it there. */
  _inPreferredUserInteraction(): boolean {
    const isPreferred = this._bPreferUserInteraction || this.isComposingCharacter();
    return isPreferred && this._hasFocus() && this._isEdited();
  }

  /** A value from the model leaves alone what the user is typing. */
  _yieldsToUser(): boolean {
    return this._isBeingUpdated() && this._inPreferredUserInteraction() && !!this._getInputValue();
  }

  /** The text that stands for the field's value while the user has not typed. */
  _getShownText(): string {
    const inner = this._getInner();
    const last = this.getLastValue();
    return inner && inner.value !== last ? asShownBy(inner, last) : last;
  }

  /** Whether the field shows something else than its value. */
  _showsOtherText(): boolean {
    return !!this._getInner() && this.getDOMValue() !== this._getShownText();
  }

  /** Who has typed the value again, or is back at it between two keys, is typing all the same. */
  override _isEdited(): boolean {
    return !!this._getInner() && (this._typedFrom !== undefined || this._showsOtherText());
  }

  /**
   * To be called before what was typed is committed. Who is back at the value has changed nothing, and gets what
   * others have entered meanwhile.
   */
  _catchUp(): void {
    const isBack = this.getDOMValue() === this._typedFrom;
    this._typedFrom = undefined;
    if (isBack && this._showsOtherText()) {
      this._revert();
    }
  }

  /** Commits the given value, else the DOM value. Answers true if that has fired "change". */
  onChange(
    _event?: ControlEvent | null,
    parameters?: ChangeParameters | null,
    newValue?: string | null,
  ): boolean | undefined {
    if (typeof newValue !== 'string') {
      this._catchUp();
    }
    if (this.getDomRef() && !this._isChangeable()) {
      return undefined;
    }
    const candidate = this._getInputValue(newValue);
    const isUntouched = typeof newValue !== 'string' && !this._showsOtherText();
    if (candidate === this.getLastValue() || isUntouched) {
      this._bCheckDomValue = false;
      return undefined;
    }
    const value = this.setValue(candidate).getValue();
    this.setLastValue(value);
    this.fireChangeEvent(value, parameters ?? this.getChangeEventParams());
    return true;
  }

  override _finishTyping(): void {
    // the entry may have gone to another place of its data
    this._typedEntry.settle();
    if (this._isEdited()) {
      this.onChange();
    }
    this._typedEntry.forget();
  }

  override _dropTyping(): void {
    this._showLastValue();
  }

  /** Takes back what the user has typed or reached since. */
  _revert(): void {
    this._showLastValue();
  }

  _showLastValue(): void {
    this._typedFrom = undefined;
    this.updateDomValue(this.getLastValue());
  }

  override _isTypedFor(context: Context | null | undefined): boolean {
    return this._typedEntry.isAt(context);
  }

  getChangeEventParams(): ChangeParameters {
    return {};
  }

  /** Listeners look for the record at the context of the field, where another one may have come. */
  fireChangeEvent(value?: string | null, parameters?: ChangeParameters): void {
    if (!this._typedEntry.isSaving()) {
      this.fireChange({ value, ...parameters });
    }
  }

  onValueRevertedByEscape(value: string, previousValue: string): void {
    this.fireLiveChange({ value, newValue: value, previousValue });
  }

  _isChangeable(): boolean {
    return this.getEnabled() && this.getEditable();
  }

  // input

  /** Subclasses leave an event alone that has the mark "invalid" afterwards. */
  override oninput(event: ControlEvent): void {
    if (this._isChangeable() && !this._refusesUndo(event)) {
      this._shownValue = this.getDOMValue();
      this._isDeleting = isOfType(event, 'delete');
      this._noteTyping();
      // "Undo" also reaches a field that nobody is in, and so nobody leaves. It may lead there a moment later
      if (!this._hasFocus()) {
        setTimeout(() => this.isDestroyed() || this.onchange(event), 0);
      }
    } else {
      event.setMarked('invalid');
    }
  }

  /** Takes back an "Undo" of what was typed for another entry. */
  _refusesUndo(event: ControlEvent): boolean {
    const text = this.getDOMValue();
    const former = this._shownValue;
    if (this._typedFrom === undefined) {
      this._ownTexts.begin(this._typedEntry);
    }
    // it may have come by an arrow key, as in a list of choices
    this._ownTexts.add(former);
    const isRefused = isOfType(event, 'history') && !this._ownTexts.has(text);
    if (isRefused) {
      this.setDOMValue(former);
    } else {
      this._ownTexts.add(text);
    }
    return isRefused;
  }

  _noteTyping(): void {
    this._bCheckDomValue = true;
    this._typedEntry.note(this._typedFrom === undefined);
    this._typedFrom ??= this._getShownText();
  }

  /** Some browsers and password managers fill in fields without a visit, so that nobody leaves them. */
  override onchange(_event: ControlEvent): void {
    if (!this.hasStyleClass('kawMFocus')) {
      this._finishTyping();
    }
  }

  /** For subclasses to extend. */
  override onkeydown(_event: ControlEvent): void {}

  override onkawenter(event: ControlEvent): void {
    // this Enter belongs to the input method
    if (!this.isComposingCharacter()) {
      this.onChange(event);
    }
  }

  /** Leaves the key to a dialog around the field where there is nothing to take back. */
  override onkawescape(event: ControlEvent): void {
    const typed = this.getDOMValue();
    if (this._showsOtherText()) {
      event.setMarked();
      event.preventDefault();
      this._revert();
      this.onValueRevertedByEscape(this.getLastValue(), typed);
    }
  }

  override onfocusin(_event: ControlEvent): void {
    this.addStyleClass('kawMFocus');
    this.openValueStateMessage();
  }

  override onfocusout(event: ControlEvent): void {
    this.removeStyleClass('kawMFocus');
    if (!this._bClickOnValueStateLink(event)) {
      this.closeValueStateMessage();
    }
  }

  override onkawfocusleave(event: ControlEvent): void {
    if (this._getInner() && !this.bRenderingPhase) {
      this._typedEntry.settle();
      this.onChange(event);
      this._typedEntry.forget();
      this._isReplacing = true;
    }
  }

  override ontouchstart(event: ControlEvent): void {
    event.setMarked();
  }

  override oncompositionstart(): void {
    this._bIsComposingCharacter = true;
  }

  override oncompositionend(_event: ControlEvent): void {
    this._bIsComposingCharacter = false;
    const { typed, value = '' } = this._composed ?? {};
    this._composed = undefined;
    if (typed === this.getDOMValue()) {
      this.setDOMValue(value);
    }
  }

  /**
   * Listeners often write the text in capitals. An input method would add its whole word to that with each key, so
   * the field shows it once the word is composed.
   */
  fireLiveChange(parameters?: object): boolean {
    this._isTellingTyped = true;
    try {
      return this.fireEvent('liveChange', parameters);
    } finally {
      this._isTellingTyped = false;
    }
  }

  isComposingCharacter(): boolean {
    return this._bIsComposingCharacter;
  }

  // focus

  _getInner(): HTMLInputElement | null {
    // that of a field which has ended may still be there under the same id
    return this.bOutput ? (this.getDomRef('inner') as HTMLInputElement | null) : null;
  }

  override getFocusDomRef(): HTMLElement | null {
    return this._getInner();
  }

  override getIdForLabel(): string {
    return this.getId('inner');
  }

  _hasFocus(): boolean {
    return document.activeElement?.id === this.getId('inner');
  }

  /** Fields of some types, such as numbers, have no selection: they answer zeros. */
  override getFocusInfo(): FieldFocusInfo {
    const inner = this._getInner();
    const selectionStart = inner?.selectionStart ?? 0;
    const selectionEnd = inner?.selectionEnd ?? 0;
    return { ...super.getFocusInfo(), cursorPos: selectionStart, selectionStart, selectionEnd };
  }

  override applyFocusInfo(info?: Partial<FieldFocusInfo>): this {
    // who still has the focus has a selection that is newer than the record
    if (!this._hasFocus()) {
      super.applyFocusInfo(info);
      if (info?.selectionStart !== undefined) {
        this.selectText(info.selectionStart, info.selectionEnd);
      }
    }
    return this;
  }

  /** Without an end, up to that of the text. An element for numbers can only have all of it selected. */
  selectText(start: number, end?: number): this {
    const inner = this._getInner();
    if (inner) {
      const { length } = inner.value;
      if (typeof inner.selectionStart === 'number') {
        inner.setSelectionRange(start, end ?? length);
      } else if (start === 0 && (end ?? length) === length) {
        inner.select();
      }
    }
    return this;
  }

  /** What the user has typed, where the rest is a selected proposal. */
  _getTextBeforeCaret(): string {
    return this.getDOMValue().slice(0, this._getInner()?.selectionStart ?? undefined);
  }

  // value state

  openValueStateMessage(): void {
    if (this.shouldValueStateMessageBeOpened()) {
      this._valueState.open();
    }
  }

  closeValueStateMessage(): void {
    this._valueState.close();
  }

  shouldValueStateMessageBeOpened(): boolean {
    return (
      this.getValueState() !== 'None' &&
      this.getShowValueStateMessage() &&
      this._isChangeable() &&
      !this._bIsBeingDestroyed
    );
  }

  getValueStateMessageId(): string {
    return this.getId('message');
  }

  getDomRefForValueStateMessage(): HTMLElement | null {
    return this.getDomRef('content');
  }

  _getValueStateLinks(): ValueStateLink[] {
    return this._valueState.getLinks();
  }

  _bClickOnValueStateLink(event: ControlEvent): boolean {
    return this._valueState.isLink(event.relatedTarget);
  }

  // icons

  addEndIcon(settings: Settings<Icon>, index?: number): Icon {
    return this._addIcon('end', settings, index)!;
  }

  _addIcon(position: 'begin' | 'end', settings: Settings<Icon>, index?: number): Icon | null {
    if (position !== 'begin' && position !== 'end') {
      Log.error(
        'icon position is not "begin", neither "end", please check again the passed setting',
      );
      return null;
    }
    const name = `_${position}Icon` as const;
    const icon = new Icon(settings).addStyleClass(InputBase.ICON_CSS_CLASS);
    if (index === undefined) {
      this.addAggregation(name, icon);
    } else {
      this.insertAggregation(name, icon, index);
    }
    return icon;
  }

  _getIcons(position: 'begin' | 'end'): Icon[] {
    return this.getAggregation(`_${position}Icon`) ?? [];
  }

  /** In pixels. */
  _calculateIconsSpace(): number {
    let space = 0;
    for (const icon of [...this._getIcons('end'), ...this._getIcons('begin')]) {
      const element = icon.getDomRef();
      if (element) {
        const margin = Number.parseFloat(getComputedStyle(element).marginRight) || 0;
        space += Geometry.boxOf(element).width + margin;
      }
    }
    return space;
  }

  // accessibility

  getLabels(): Control[] {
    return getLabelsOf(this);
  }

  getValueDescriptionInfo(): string {
    return this.getValue();
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    const renderer = this.getRenderer() as typeof InputBaseRenderer;
    const parts = [
      this.getValueDescriptionInfo(),
      renderer.getLabelledByAnnouncement(this),
      renderer.getDescribedByAnnouncement(this),
      this.getRequired() ? getText('ELEMENT_REQUIRED') : '',
    ];
    return {
      role: renderer.getAriaRole(this),
      type: getText('ACC_CTR_TYPE_INPUT'),
      description: parts.join(' ').trim(),
      focusable: this.getEnabled(),
      enabled: this.getEnabled(),
      editable: this._isChangeable(),
    };
  }

  _getToolbarInteractive(): boolean {
    return true;
  }

  // rendering

  override onBeforeRendering(): void {
    if (this._bCheckDomValue) {
      this._sDomValue = this._getInner()?.value ?? this._shownValue;
      this._caret = this.getFocusInfo();
    }
    this._valueState.beforeRendering();
    // nothing tells an invisible control that its rendering is over
    this.bRenderingPhase = this.getVisible();
  }

  override onAfterRendering(): void {
    const saved = this._sDomValue;
    if (this._bCheckDomValue && saved !== undefined && saved !== this.getDOMValue()) {
      this.setDOMValue(saved);
      if (this._hasFocus()) {
        // the former text, written in between, has sent the caret to the end
        this.selectText(this._caret.selectionStart, this._caret.selectionEnd);
      }
    }
    this._sDomValue = undefined;
    this._shownValue = this.getDOMValue();
    // a text that is yet to be committed outlasts the next one too
    this._bCheckDomValue &&= this._isEdited();
    this.bRenderingPhase = false;
    this._valueState.afterRendering();
  }
}
export default InputBase;

/** Elements change what they can't hold: line breaks, or in a number field any other text. */
function asShownBy(inner: HTMLInputElement, value: string): string {
  const copy = inner.cloneNode() as HTMLInputElement;
  copy.value = value;
  return copy.value;
}

function isOfType({ originalEvent }: ControlEvent, start: 'delete' | 'history'): boolean {
  const { inputType } = (originalEvent ?? {}) as { inputType?: string };
  return !!inputType?.startsWith(start);
}

function textAfterCaret({ value, selectionEnd }: HTMLInputElement): string {
  return value.slice(selectionEnd ?? value.length);
}

/**
 * Where the rest of a text begins, else the end. It may have come in capitals, since listeners often write the
 * text in those; "ß" has two then.
 */
function findStart(text: string, rest: string): number {
  const capitals = rest.toUpperCase();
  const starts = [rest, capitals].map(({ length }) => text.length - length);
  return starts.find((start) => text.slice(start).toUpperCase() === capitals) ?? text.length;
}
