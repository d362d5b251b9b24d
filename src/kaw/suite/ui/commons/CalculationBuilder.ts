/*
 * Keeps one expression in three forms: the text in the expression property, the items behind the
 * tiles, and the content of the input field. A change in either view is turned into the other
 * form, checked, stored as text and then announced. A text set from outside is only remembered at
 * first and is read into items at the next rendering, once the definitions of variables, functions
 * and operators are known. The errors live in the tile strip, and both views draw them from there.
 */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { Item } from '../../../ui/core/Item.ts';
import type { Context } from '../../../ui/model/Context.ts';
import type { PropertyBinding } from '../../../ui/model/PropertyBinding.ts';
import { CalculationBuilderExpression } from './CalculationBuilderExpression.ts';
import { CalculationBuilderFunction } from './CalculationBuilderFunction.ts';
import './CalculationBuilderGroup.ts';
import { CalculationBuilderInput } from './CalculationBuilderInput.ts';
import type { CalculationBuilderItem } from './CalculationBuilderItem.ts';
import CalculationBuilderRenderer from './CalculationBuilderRenderer.ts';
import type { CalculationBuilderVariable } from './CalculationBuilderVariable.ts';
import './CalculationBuilderVariable.ts';
import { BuilderToolbar } from './calculationbuilder/BuilderToolbar.ts';
import builderMetadata from './calculationbuilder/builderMetadata.ts';
import CalculationBuilderBuiltInFunction, {
  type BuiltInFunction,
} from './calculationbuilder/builtInFunctions.ts';
import type { CheckedToken } from './calculationbuilder/checkSyntax.ts';
import createInputToolbar from './calculationbuilder/createInputToolbar.ts';
import parameterTemplate from './calculationbuilder/parameterTemplate.ts';
import type { ValidationError } from './calculationbuilder/tokens.ts';
import library, { type CalculationBuilderItemKind } from './library.ts';
import getText from './util/getText.ts';

/** A function as lists and suggestions show it. */
export interface FunctionObject {
  key: string;
  title: string;
  description: string;
  type: 'Function' | 'CustomFunction';
  /**
   * Keys of the items that make up the parameters. It can be undefined, which parameterTemplate is
   * left to deal with.
   */
  template: string[] | undefined;
  functionObject: BuiltInFunction | CalculationBuilderFunction;
}

/** What the application defines, by the names under which it is looked up. */
interface Definitions {
  Variable: CalculationBuilderVariable;
  Function: CalculationBuilderFunction;
  Operator: Item;
}

/**
 * Tested against keys in lower case, so capitals need no mention. "5.", ".5" and "-1.5e3" match,
 * and so does "0xff"; "-0xff" does not, as the sign belongs to the decimal form alone.
 */
const NUMBER = /^([+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?|0x[\da-f]+|0o[0-7]+|0b[01]+)$/;

/**
 * Lets the user compose an expression, as tiles and as a text. Both views show the same items, and
 * the errors that the syntax check finds in them.
 */
export class CalculationBuilder extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.CalculationBuilder', {
      metadata: builderMetadata,
      renderer: CalculationBuilderRenderer,
    });
  }

  constructor(...args: Arguments<CalculationBuilder>) {
    super(...args);
  }

  declare _disabledTokens: Set<string>;
  /** The text from which the items were read, unless they have changed by themselves since. */
  declare _sSourceText: string | undefined;
  /** What could be told apart in it then. */
  declare _sGrammar: string | undefined;
  /** Of the record whose formula is shown. */
  declare _context: Context | null | undefined;
  /**
   * Survives a rendering, unlike the style that _toggleInput sets on the element.
   */
  declare _bShowInput: boolean;
  /**
   * False from the start of the builder's rendering to its end, which tells a rendering of the
   * strip alone from one within the builder.
   */
  declare _bRendered: boolean;
  declare _toolbar: BuilderToolbar;
  /**
   * Keyed in lower case and replaced as a whole before each rendering, so changes to the
   * aggregations show up here only then.
   */
  declare _definitions: { [Kind in keyof Definitions]: Map<string, Definitions[Kind]> };

  override init(): void {
    this._disabledTokens = new Set();
    this._bShowInput = true;
    this._bRendered = false;
    this._definitions = { Variable: new Map(), Function: new Map(), Operator: new Map() };

    // The listeners look up the builder's state when they are called, so it does not matter that
    // the toolbar is created after them.
    const strip = new CalculationBuilderExpression(this.getId('expression'), {
      change: () => this._expressionChanged(),
    });
    const input = new CalculationBuilderInput(this.getId('input'), {
      change: (event) =>
        this._inputChanged(event.getParameter('value'), event.getParameter('position')),
    });
    this.setAggregation('_expression', strip).setAggregation('_input', input);
    this._toolbar = new BuilderToolbar(this);
  }

  /** Who is in the text goes on with that of the next record, and not with the former one. */
  override _bindProperty(...args: Parameters<Control['_bindProperty']>): void {
    super._bindProperty(...args);
    const binding = this.getBinding<PropertyBinding>('expression');
    if (binding) {
      // A function rather than a value, so that the focus is read at the moment somebody asks.
      binding.isTypedInto = () => this._getInput()._hasFocus();
    }
  }

  setExpression(expression: string | null | undefined): this {
    // Both have to be read before the property is set, since the getter gives the new text
    // afterwards.
    const before = this.getExpression();
    const context = this.getBinding('expression')?.getContext();
    this.setProperty('expression', expression);
    // that of another record may be the same
    if (this.getExpression() !== before || context !== this._context) {
      this._context = context;
      this._sSourceText = this.getExpression();
      // No grammar equals undefined, so the next rendering is sure to read the new text into
      // items.
      this._sGrammar = undefined;
      this._getInput()._beginAnew();
    }
    return this;
  }

  /** What the user has changed no longer follows the model, so new data brings new items. */
  updateItems(): void {
    // Destroying the items first makes sure that tiles the user has added or altered do not remain
    // beside the new ones.
    this.destroyItems();
    this.updateAggregation('items');
  }

  setDisabledDefaultTokens(tokens: string | null | undefined): this {
    this.setProperty('disabledDefaultTokens', tokens);
    // "Round;SQRT;" becomes "round", "sqrt" and an empty string, which the filter drops.
    const names = this.getDisabledDefaultTokens().toLowerCase().split(';');
    this._disabledTokens = new Set(names.filter(Boolean));
    return this;
  }

  /** The live list: a listener of "afterValidation" may add to it. */
  getErrors(): ValidationError[] {
    return this._getExpression()._aErrors;
  }

  /** Shows errors that were added or taken away since the last check. */
  updateErrorsDisplay(): void {
    this._getInput()._showItems();
    this._showErrors();
  }

  // the two views

  _getExpression(): CalculationBuilderExpression {
    return this.getAggregation('_expression')!;
  }

  _getInput(): CalculationBuilderInput {
    return this.getAggregation('_input')!;
  }

  _isExpressionVisible(): boolean {
    return this.getLayoutType() !== 'TextualOnly';
  }

  _isInputVisible(): boolean {
    return this.getLayoutType() !== 'VisualOnly';
  }

  _isReadOnly(): boolean {
    return this.getReadOnly() || this.getLayoutType() === 'VisualTextualReadOnly';
  }

  _toggleInput(): void {
    this._bShowInput = !this._bShowInput;
    // Before the first rendering there is no element, and only the flag changes.
    const area = this.getDomRef('inputArea');
    if (area) {
      area.style.display = this._bShowInput ? '' : 'none';
    }
  }

  override onBeforeRendering(): void {
    this._bRendered = false;
    // The definitions come first, because reading the text needs them to tell a variable from a
    // function or an error.
    this._readDefinitions();
    this._readSourceText();
    // Without the strip on show, the check is run here, after the text has been read, so that the
    // errors belong to the current items.
    if (!this._isExpressionVisible()) {
      this._checkSyntax();
    }
    this._toolbar.refresh();

    // Built afresh each time, as its content depends on the builder's settings. The true here and
    // below suppresses invalidation, which would otherwise ask for another rendering in the middle
    // of this one.
    this.destroyAggregation('_inputToolbar', true);
    if (this.getShowInputToolbar() && this._isInputVisible() && !this._isReadOnly()) {
      const insert = (key: string) => this._getInput()._insertItemFromToolbar(key);
      this.setAggregation('_inputToolbar', createInputToolbar(this, insert), true);
    }
  }

  override onAfterRendering(): void {
    this._bRendered = true;
    this._storeItems();
  }

  /** Functions and the like may arrive after the text that uses them. */
  _readSourceText(): void {
    const names = Object.values(this._definitions).map((definitions) => [...definitions.keys()]);
    // As a string, the settings can be compared by value. A new variable key or a newly disabled
    // token changes it; a new label for a variable does not.
    const grammar = JSON.stringify([
      names,
      this.getDisabledDefaultTokens(),
      this.getAllowComparisonOperators(),
      this.getAllowStringLiterals(),
    ]);
    // Without a source text the items have changed by themselves and are the valid form, so they
    // must not be overwritten from an older text.
    if (this._sSourceText !== undefined && grammar !== this._sGrammar) {
      this._getExpression()._setItems(this._getInput()._stringToItems(this._sSourceText));
    }
    this._sGrammar = grammar;
  }

  /** The strip has been rendered by itself: its items were changed from outside. */
  _onExpressionRendered(): void {
    // While the builder itself is being rendered this does nothing, because onAfterRendering
    // stores the items then.
    if (this._bRendered) {
      this._sSourceText = undefined;
      this._storeItems();
      this._getInput()._showItems();
      this._toolbar.refreshExpandButton();
    }
  }

  // a change in one view reaches the other

  _expressionChanged(): void {
    // The tiles now lead, so the remembered text must not be read back at the next rendering.
    this._sSourceText = undefined;
    const items = this.getItems();
    const errors = this._getExpression()._validateSyntax();
    this._getExpression()._aErrors = errors;
    // The property is up to date before the event goes out, so a listener of "afterValidation"
    // reads the new expression.
    this._storeText(items, errors);
    this.fireAfterValidation();
    // Comes after the event and asks for the errors again, so that those a listener has added are
    // marked in the input too.
    this._getInput()._itemsToString({ items, errors: this.getErrors() });
    this._showErrors();
    this._toolbar.refreshExpandButton();
    this.fireChange();
  }

  _inputChanged(text: string, position: number): void {
    this._sSourceText = text;
    const input = this._getInput();
    // The items have to be in place before any check, since the check looks at the strip and not
    // at the text.
    this._getExpression()._smartRender(input._stringToItems(text));
    this._setExpression(input._convertEmptyHashes(text));
    // In this mode the input is redrawn with the errors of the last check; the new check waits
    // until the user leaves the field.
    if (this.getValidationMode() === 'FocusOut') {
      input._recreateText({ text, position, errors: this.getErrors() });
    } else {
      this._validateInput(text, position);
    }
    this._toolbar.refreshExpandButton();
    this.fireChange();
  }

  /**
   * Makes up for the check that _inputChanged has put off. In other modes it has been made
   * already, and a read-only text needs none.
   */
  _onInputLeft(text: string): void {
    if (this.getValidationMode() === 'FocusOut' && !this._isReadOnly()) {
      this._validateInput(text);
    }
  }

  /**
   * The check must run first, as the redrawn text and the error display both take their errors
   * from it.
   */
  _validateInput(text: string, position?: number): void {
    this._checkSyntax();
    this._getInput()._recreateText({ text, position, errors: this.getErrors() });
    this._showErrors();
  }

  _checkSyntax(): void {
    // The new list replaces the old one before the event, so errors that a listener adds end up in
    // the list that is shown.
    this._getExpression()._aErrors = this._getExpression()._validateSyntax();
    this.fireAfterValidation();
  }

  _showErrors(): void {
    this._getInput()._displayError(this.getErrors().length > 0);
    this._getExpression()._printErrors();
  }

  _setExpression(text: string): void {
    // Goes round setExpression on purpose: that would take the text for a new one from outside and
    // start the input anew. The true suppresses a rendering while the user is typing.
    this.setProperty('expression', text, true);
  }

  /** A text that means the same stays as the application has written it. */
  _storeItems(): void {
    const items = this.getItems();
    const input = this._getInput();
    if (!input._spells(this.getExpression(), items)) {
      this._storeText(items, this.getErrors());
    }
  }

  _storeText(items: CalculationBuilderItem[], errors: ValidationError[]): void {
    const settings = { items, errors, createInputText: false };
    this._setExpression(this._getInput()._itemsToString(settings));
  }

  // what the tokens mean. Keys are compared without regard to case

  _getType(text: string | undefined): CalculationBuilderItemKind {
    const key = (text ?? '').toLowerCase();
    if (!key) {
      return 'Empty';
    }
    if (this._isOperator(key)) {
      return 'Operator';
    }
    if (this._findInChildren(key, 'Operator')) {
      return 'CustomOperator';
    }
    if (this._findInChildren(key, 'Variable')) {
      return 'Variable';
    }
    if (this._findBuiltIn(key)) {
      return 'Function';
    }
    if (this._findInChildren(key, 'Function')) {
      return 'CustomFunction';
    }
    // "a b" in double quotes is one literal; a further quote inside breaks the match. With string
    // literals switched off, such a text ends as an error.
    const isString = this.getAllowStringLiterals() && /^"[^"]*"$/.test(key);
    return isString || NUMBER.test(key) ? 'Literal' : 'Error';
  }

  /**
   * Passing false for withLogical leaves out the logical operators even where the builder allows
   * them.
   */
  _isOperator(text: string, withLogical = true): boolean {
    const key = text.toLowerCase();
    const isLogical = withLogical && this.getAllowLogicalOperators();
    return (
      this._isTokenAllowed(key) &&
      (Object.hasOwn(library.CalculationBuilderBasicOperator, key) ||
        (isLogical && Object.hasOwn(library.CalculationBuilderLogicalOperator, key)) ||
        (this.getAllowComparisonOperators() &&
          Object.hasOwn(library.CalculationBuilderComparisonOperator, key)))
    );
  }

  _isTokenAllowed(text: string): boolean {
    return !this._disabledTokens.has(text.toLowerCase());
  }

  _findInChildren<Kind extends keyof Definitions>(
    key: string,
    kind: Kind,
  ): Definitions[Kind] | undefined {
    return this._definitions[kind].get(key.toLowerCase());
  }

  /**
   * A disabled built-in function is treated as unknown, so a custom function with the same key can
   * take its place.
   */
  _findBuiltIn(key: string): BuiltInFunction | undefined {
    const record = CalculationBuilderBuiltInFunction.get(key.toLowerCase());
    return record?.allowed && this._isTokenAllowed(key) ? record : undefined;
  }

  _readDefinitions(): void {
    // Of two definitions with the same key, the later one wins. A definition without a key is
    // stored under the empty string.
    const byKey = <Definition extends { getKey(): string | null }>(definitions: Definition[]) =>
      new Map(definitions.map((each) => [(each.getKey() ?? '').toLowerCase(), each]));
    this._definitions = {
      Variable: byKey(this.getVariables()),
      Function: byKey(this.getFunctions()),
      Operator: byKey(this.getOperators()),
    };
  }

  _getCustomOperators(): { key: string; title: string }[] {
    return this.getOperators().map((operator) => {
      const key = operator.getKey() ?? '';
      return { key, title: operator.getText() || key };
    });
  }

  // functions

  _getFunction(key: string): FunctionObject | undefined {
    return this._createFunctionObject(
      this._findBuiltIn(key) ?? this._findInChildren(key, 'Function'),
    );
  }

  _getAllFunctions(): FunctionObject[] {
    // Uses the lookup as a filter, so the list offers just those functions that would also be
    // recognised in a text.
    const builtIn = [...CalculationBuilderBuiltInFunction.values()].filter(({ key }) =>
      this._findBuiltIn(key),
    );
    // Custom functions are added without a lookup, and one that shares its key with a built-in
    // function is listed as well. Titles are compared by character code, so capitals sort before
    // small letters.
    return [...builtIn, ...this.getFunctions()]
      .map((each) => this._createFunctionObject(each)!)
      .sort((one, other) => (one.title < other.title ? -1 : 1));
  }

  _createFunctionObject(
    source: BuiltInFunction | CalculationBuilderFunction | undefined,
  ): FunctionObject | undefined {
    if (!source) {
      return undefined;
    }
    // A custom function is a control and has to be read through its getters; a built-in one is a
    // plain record that already has the right shape.
    const isCustom = source instanceof CalculationBuilderFunction;
    const record = isCustom
      ? {
          key: source.getKey(),
          title: source._getLabel(),
          description: source.getDescription(),
          template: this._convertToTemplate(source.getItems()),
        }
      : source;
    return {
      key: record.key,
      title: record.title,
      description: this._getFunctionDescription(record),
      type: isCustom ? 'CustomFunction' : 'Function',
      template: record.template,
      functionObject: source,
    };
  }

  /** How the function is called, unless somebody has described it. */
  _getFunctionDescription({
    key,
    description,
    template,
  }: Partial<Pick<BuiltInFunction, 'key' | 'description' | 'template'>>): string {
    if (description) {
      return description;
    }
    const word = getText('CALCULATION_BUILDER_EXPRESSION_TITLE');
    const parameters = parameterTemplate.withDefault(template);
    // An empty entry stands for a parameter and shows the word. With key "round", entries "", ","
    // and "", and the word "X", the result is "round ( X , X )".
    return `${key ?? ''} ( ${parameters.map((entry) => `${entry || word} `).join('')})`;
  }

  _convertToTemplate(items: CalculationBuilderItem[]): string[] {
    return items.map((item) => item.getKey());
  }

  /**
   * For an unknown key the template is undefined, and parameterTemplate decides what that counts
   * as.
   */
  _getFunctionAllowParametersCount(key: string): number {
    return parameterTemplate.countParameters(this._getFunction(key)?.template);
  }

  /** Undefined for functions whose parameters the application checks itself. */
  _getCheckedParametersCount({ key, kind }: CheckedToken): number | undefined {
    // The kind "Function" means a built-in one, whose count is checked in any case. A custom
    // function has to opt in through its useDefaultValidation property.
    const isOwn = kind === 'Function';
    return isOwn || this._findInChildren(key, 'Function')?.getUseDefaultValidation()
      ? this._getFunctionAllowParametersCount(key)
      : undefined;
  }
}
export default CalculationBuilder;
