import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { FocusInfo } from '../../../ui/core/Element.ts';
import Device from '../../../ui/Device.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import type { CalculationBuilder } from './CalculationBuilder.ts';
import CalculationBuilderInputRenderer from './CalculationBuilderInputRenderer.ts';
import type { CalculationBuilderItem } from './CalculationBuilderItem.ts';
import { Caret, type TextRange } from './calculationbuilder/Caret.ts';
import findError from './calculationbuilder/findError.ts';
import PLACEHOLDER from './calculationbuilder/PLACEHOLDER.ts';
import parameterTemplate from './calculationbuilder/parameterTemplate.ts';
import { Suggestions, type WordPlace } from './calculationbuilder/Suggestions.ts';
import scanText, { type Grammar, type Piece } from './calculationbuilder/scanText.ts';
import { TypedTexts } from './calculationbuilder/TypedTexts.ts';
import textSpans from './calculationbuilder/textSpans.ts';
import type { Token, ValidationError } from './calculationbuilder/tokens.ts';
import getText from './util/getText.ts';

interface TextSettings {
  text: string;
  /** Where the caret goes. */
  position?: number;
  errors: ValidationError[];
}

interface ItemsSettings {
  items: CalculationBuilderItem[];
  errors: ValidationError[];
  /** Without it, the text is only answered. */
  createInputText?: boolean;
}

const ERROR_CLASS = 'kawCalculationBuilderInputError';

/** The expression as a line of text, which can be edited. */
export class CalculationBuilderInput extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.CalculationBuilderInput', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        events: {
          /** The user has changed the text. */
          change: {
            parameters: {
              /** In it, two signs of their own stand for each parameter that is still to be given. */
              value: { type: 'string' },
              /** Of the caret. */
              position: { type: 'int' },
            },
          },
        },
      },
      renderer: CalculationBuilderInputRenderer,
    });
  }

  constructor(...args: Arguments<CalculationBuilderInput>) {
    super(...args);
  }

  /** What the line shows. */
  declare _sText: string;
  /** The line shows a word that isn't in there yet. */
  declare _isComposing: boolean;
  /** Where the caret goes after a rendering. */
  declare _iPosition: number | undefined;
  declare _caret: Caret;
  declare _suggestions: Suggestions | undefined;
  declare _typed: TypedTexts;

  override init(): void {
    this._sText = '';
    this._beginAnew();
  }

  /** Another text comes: what was typed into the former one no longer counts, nor where. */
  _beginAnew(): void {
    this._isComposing = false;
    this._typed = new TypedTexts();
    this._caret = new Caret(() => this.getDomRef('input'));
  }

  override getFocusDomRef(): HTMLElement | null {
    return this.getDomRef('input');
  }

  _getBuilder(): CalculationBuilder {
    return this.getParent() as CalculationBuilder;
  }

  /** A rendering empties the line, also while the user is typing. */
  override onBeforeRendering(): void {
    this._iPosition = this._getPosition();
  }

  /** What the line holds while a word is being composed, which ends with its nodes. */
  _getComposed(): Node[] {
    return this._isComposing ? Array.from(this.getDomRef('input')?.childNodes ?? []) : [];
  }

  override onAfterRendering(): void {
    this._showItems();
  }

  _showItems(): void {
    const errors = this._getBuilder().getErrors();
    if (this._isComposing) {
      this._showErrorText(true, errors);
    } else {
      this._recreateText({ text: this._sText, errors });
      if (this._iPosition !== undefined) {
        this._caret.setPosition(this._iPosition);
      }
    }
    this._iPosition = undefined;
    this._displayError(errors.length > 0);
  }

  // text and tokens

  _stringToItems(text: string = this._readText()): Token[] {
    return this._scan(text).flatMap(({ token }) => token ?? []);
  }

  /** One blank stands between two tokens, except where brackets and commas join them. */
  _itemsToString({ items, errors, createInputText = true }: ItemsSettings): string {
    const spans: HTMLElement[] = [];
    let text = '';
    items.forEach((item, index) => {
      const previous = items[index - 1];
      const isFunction = item._isFunction();
      const own = item.getKey() + (isFunction ? '(' : '');
      const isJoined =
        !previous || previous._isFunction() || previous.getKey() === '(' || /^[,)]$/.test(own);
      const error = findError(errors, index);

      text += (isJoined ? '' : ' ') + own;
      spans.push(
        ...(isJoined ? [] : [textSpans.create(' ', error, false)]),
        textSpans.create(own, error, item._getKind() === 'Operator'),
      );
    });
    if (createInputText) {
      this._showSpans(spans);
    }
    return text;
  }

  /**
   * What was typed stays as it is while it means the same as the items. Else their own text is shown:
   * read again, a negative number would be two tokens, and the marks after it would be off by one.
   */
  _recreateText({ text, position, errors }: TextSettings): void {
    const items = this._getBuilder().getItems();
    if (this._spells(text, items)) {
      this._showSpans(this._createSpans(text, errors), position);
    } else {
      this._itemsToString({ items, errors });
    }
    this._showErrorText(this._hasFocus(), errors);
  }

  _createSpans(text: string, errors: ValidationError[]): HTMLElement[] {
    let index = -1;
    return this._scan(text).map((piece) => {
      index += piece.token ? 1 : 0;
      const error = piece.token && findError(errors, index);
      return textSpans.create(piece.text, error, this._getBuilder()._isOperator(piece.text));
    });
  }

  /** Placeholders are nothing outside of this view. */
  _convertEmptyHashes(text: string): string {
    return text.replaceAll(PLACEHOLDER, '');
  }

  /** Whether the text stands for these items. */
  _spells(text: string, items: CalculationBuilderItem[]): boolean {
    const tokens = this._stringToItems(text);
    return (
      tokens.length === items.length &&
      tokens.every(({ key, type = '' }, index) => {
        const token = items[index]._getToken();
        return token.key === key && token.type === type;
      })
    );
  }

  _scan(text: string): Piece[] {
    const builder = this._getBuilder();
    const grammar: Grammar = {
      isOperator: (each) => builder._isOperator(each, false),
      isFunction: (word) => ['Function', 'CustomFunction'].includes(builder._getType(word)),
      namesWithBlanks: Object.values(builder._definitions)
        .flatMap((definitions) => [...definitions.keys()])
        .filter((key) => /\S\s+\S/.test(key))
        .sort((one, other) => other.length - one.length),
      hasStrings: builder.getAllowStringLiterals(),
    };
    return scanText(text, grammar);
  }

  _readText(): string {
    const line = this.getDomRef('input');
    return line ? textSpans.read(line) : '';
  }

  /** The caret stays where it is unless a position is given. */
  _showSpans(spans: HTMLElement[], position = this._getPosition()): void {
    const line = this.getDomRef('input');
    if (line) {
      textSpans.show(line, spans);
      this._sText = textSpans.read(line);
    }
    if (position !== undefined) {
      this._caret.setPosition(position);
    }
  }

  // errors

  _displayError(hasErrors: boolean): void {
    this.getDomRef()?.classList.toggle(ERROR_CLASS, hasErrors);
    this.getDomRef('input')?.setAttribute('aria-invalid', String(hasErrors));
    this._setupAriaLabel();
  }

  /** What is hidden keeps its room: the tile that the user is about to press must not move away. */
  _showErrorText(isShown: boolean, errors: ValidationError[]): void {
    const area = this.getDomRef('error');
    if (area) {
      area.style.visibility = isShown ? '' : 'hidden';
    }
    if (area && isShown) {
      area.textContent = [...new Set(errors.map(({ title }) => title))].join('. ');
    }
  }

  _setupAriaLabel(): void {
    const builder = this._getBuilder();
    const errors = builder.getErrors();
    let label = `${getText('CALCULATION_BUILDER_EXPRESSION_TITLE')}: ${builder.getExpression()}`;
    if (errors.length > 0) {
      const titles = errors.map(({ title }) => `${title} `).join('');
      label += `. ${getText('CALCULATION_BUILDER_ERROR_TITLE')}: ${titles}`;
    }
    this.getDomRef()?.setAttribute('aria-label', label);
    this.getDomRef('input')?.setAttribute('aria-label', label);
  }

  // typing

  override oninput(event: ControlEvent): void {
    // an unfinished character would break off if its node were replaced
    this._isComposing = !!(event.originalEvent as InputEvent | undefined)?.isComposing;
    if (!this._isComposing && this._takeUpTyped()) {
      this._suggest();
    }
  }

  override oncompositionend(): void {
    if (this._takeUpComposed()) {
      this._suggest();
    }
  }

  /** A phone composes each word until the next one begins, also when its user goes on to another formula. */
  override _finishTyping(): void {
    this._takeUpComposed();
  }

  /** Nothing once another formula has come, or the line has gone. */
  _takeUpComposed(): boolean {
    const isThere = this._isComposing && !!this.getDomRef('input');
    this._isComposing = false;
    return isThere && this._takeUpTyped();
  }

  override onpaste(event: ControlEvent): void {
    const { clipboardData } = event.originalEvent as ClipboardEvent;
    event.preventDefault();
    // several blanks may be meant: a text in quotes can hold them
    const text = clipboardData?.getData('text/plain').replace(/[^\S ]+/g, ' ') ?? '';
    this._insert(this._getRange(), text, text.length);
  }

  /** Answers whether there is another text than before. */
  _takeUpTyped(): boolean {
    const text = this._readText();
    const isNew = text !== this._sText;
    if (isNew) {
      this._announce(text, this._caret.getRange()?.start ?? 0);
    }
    return isNew;
  }

  _announce(value: string, position: number): void {
    this._typed.add(this._sText, { text: value, position });
    this._takeText(value, position);
  }

  _takeText(value: string, position: number): void {
    this._sText = value;
    this.fireChange({ value, position });
  }

  _insert({ start, length }: TextRange, text: string, caretOffset: number): void {
    const old = this._readText();
    this.focus();
    this._announce(old.slice(0, start) + text + old.slice(start + length), start + caretOffset);
  }

  /** A function brings placeholders for its parameters, and the caret goes to the first. */
  _insertItemFromToolbar(key: string, range: TextRange = this._getRange()): void {
    const builder = this._getBuilder();
    const called = builder._getFunction(key);
    if (!called) {
      this._insert(range, ` ${key} `, key.length + 2);
      return;
    }
    const template = parameterTemplate.withDefault(called.template);
    const parameters = template.map((entry) => entry || PLACEHOLDER).join('');
    const text = ` ${key}(${parameters}) `;
    this._insert(range, text, text.indexOf(PLACEHOLDER) + 1);
  }

  /** What is inserted takes the place of the placeholder that holds the caret. */
  _getRange(): TextRange {
    const text = this._readText();
    const { start, length } = this._caret.getRange() ?? { start: text.length, length: 0 };
    return !length && start > 0 && text.startsWith(PLACEHOLDER, start - 1)
      ? { start: start - 1, length: PLACEHOLDER.length }
      : { start, length };
  }

  // suggestions

  _suggest(): void {
    const builder = this._getBuilder();
    if (!builder.getAllowSuggestions() || !Device.system.desktop) {
      return;
    }
    const place = this._findWord();
    if (place) {
      this._suggestions ??= new Suggestions(this);
      this._suggestions.show(place);
    } else {
      this._suggestions?.close();
    }
  }

  /** The name before the caret, or at it where the text begins. */
  _findWord(): WordPlace | undefined {
    const place = Math.max((this._caret.getRange()?.start ?? 0) - 1, 0);
    const pieces = this._scan(this._sText);
    let start = 0;
    for (const [index, { text, token }] of pieces.entries()) {
      if (place < start + text.length) {
        const word = token?.key ?? '';
        const isName = place < start + word.length && !this._getBuilder()._isOperator(word, false);
        const span = this.getDomRef('input')!.children[index] as HTMLElement;
        return isName ? { word, start, span } : undefined;
      }
      start += text.length;
    }
    return undefined;
  }

  override onkeydown(event: ControlEvent): void {
    if (event.key === 'Enter') {
      // the text is one line
      event.preventDefault();
      this._suggestions?.chooseSelected();
    } else if (event.key === 'Escape' && this._suggestions?.isOpen()) {
      event.preventDefault();
      event.stopPropagation();
      this._suggestions.close();
    } else if ((event.ctrlKey || event.metaKey) && /^[yz]$/i.test(event.key ?? '')) {
      this._undoOrRedo(event);
    }
  }

  _undoOrRedo(event: ControlEvent): void {
    // the browser's own undo would bring in what was deleted from a former formula
    event.preventDefault();
    const isUndo = event.key!.toLowerCase() === 'z' && !event.shiftKey;
    const typed = this._typed.go(isUndo ? -1 : 1, this._readText());
    if (typed) {
      this._suggestions?.close();
      this._takeText(typed.text, typed.position);
    }
  }

  override onkawup(event: ControlEvent): void {
    this._suggestions?.step({ event, add: false });
  }

  override onkawdown(event: ControlEvent): void {
    this._suggestions?.step({ event, add: true });
  }

  override onkawpageup(event: ControlEvent): void {
    this._suggestions?.step({ event, add: true, toEnd: true });
  }

  override onkawpagedown(event: ControlEvent): void {
    this._suggestions?.step({ event, add: false, toEnd: true });
  }

  // focus

  /** Where the line has moved in the document, the browser has put the caret at its start. */
  override applyFocusInfo(info?: FocusInfo): this {
    const last = this._caret.getRange();
    super.applyFocusInfo(info);
    if (last) {
      this._caret.setPosition(last.start);
    }
    return this;
  }

  override onfocusin(): void {
    this._showErrorText(true, this._getBuilder().getErrors());
  }

  override onfocusout(): void {
    // what is inserted from outside goes here
    this._caret.getRange();
  }

  override onkawfocusleave(): void {
    this._finishTyping();
    this._showErrorText(false, []);
    this._getBuilder()._onInputLeft(this._sText);
  }

  /** Of the caret, while the user is typing. */
  _getPosition(): number | undefined {
    return this._hasFocus() ? this._caret.getRange()?.start : undefined;
  }

  _hasFocus(): boolean {
    return !!this.getDomRef()?.contains(document.activeElement);
  }
}
export default CalculationBuilderInput;
