/*
 * Holds a key and an optional kind for one token of a calculation, and draws and handles it as a
 * tile. Label, tooltip, classes and the expand button follow from the kind, which is the item's
 * own or else comes from the builder, reached through the strip that is its parent. Clicks go back
 * to the strip, which selects tiles, opens the dialog and replaces tokens. An item whose parent is
 * not a strip, as in a variable's definition, draws nothing and serves as a source of tokens.
 */
import MessageBox from '../../../m/MessageBox.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Element } from '../../../ui/core/Element.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import type { CalculationBuilder } from './CalculationBuilder.ts';
import type { CalculationBuilderExpression } from './CalculationBuilderExpression.ts';
import type { CalculationBuilderVariable } from './CalculationBuilderVariable.ts';
import findBracketPartner from './calculationbuilder/findBracketPartner.ts';
import findError from './calculationbuilder/findError.ts';
import type { Token, ValidationError } from './calculationbuilder/tokens.ts';
import library, { type CalculationBuilderItemKind } from './library.ts';
import getText from './util/getText.ts';

/** One part of an expression, such as an operator or a variable. Its strip shows it as a tile. */
export class CalculationBuilderItem extends Element {
  static {
    declareClass(this, 'kaw.suite.ui.commons.CalculationBuilderItem', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          /** A text literal has its quotes. Empty for a parameter that is still to be given. */
          key: { type: 'string', group: 'Data', defaultValue: '' },
        },
      },
    });
  }

  constructor(...args: Arguments<CalculationBuilderItem>) {
    super(...args);
  }

  /** Stands in place of the kind that the key would have. */
  declare _sType: CalculationBuilderItemKind | '';
  /** The tile at the end of the strip that adds to the expression. */
  declare _bIsNew: boolean;

  override init(): void {
    this._sType = '';
    this._bIsNew = false;
  }

  // what the token stands for

  _getToken(): Token {
    return { key: this.getKey(), type: this._sType };
  }

  /** Answers whether the item has changed. Its owner has to show that. */
  _setToken({ key, type = '' }: Token): boolean {
    // An omitted type counts as the empty one, so setting { key: '(' } on an item that had a kind
    // of its own clears that kind and counts as a change.
    const hasChanged = this.getKey() !== key || this._sType !== type;
    if (hasChanged) {
      // the entry of a model that made the item stands for another token
      this.unbindProperty('key', true);
      this.setProperty('key', key, true);
      this._sType = type;
    }
    return hasChanged;
  }

  _getKind(): CalculationBuilderItemKind {
    // The item's own kind wins over the builder's. Without either, as for a key in a definition
    // that has no kind set, the answer is 'Error'.
    return this._sType || this._getBuilder()?._getType(this.getKey()) || 'Error';
  }

  _isBracket(): boolean {
    return ['(', ')'].includes(this.getKey());
  }

  _isFunction(): boolean {
    return ['Function', 'CustomFunction'].includes(this._getKind());
  }

  /** Those that have a page of their own. */
  _isSecondaryOperator(): boolean {
    const kind = this._getKind();
    const isBasic = Object.hasOwn(library.CalculationBuilderBasicOperator, this.getKey());
    return kind === 'CustomOperator' || (kind === 'Operator' && !isBasic);
  }

  getVariable(): CalculationBuilderVariable | undefined {
    return this._getKind() === 'Variable'
      ? this._getBuilder()?._findInChildren(this.getKey(), 'Variable')
      : undefined;
  }

  isExpandable(): boolean {
    return !!this.getVariable()?.getItems().length;
  }

  _getLabel(): string {
    const key = this.getKey();
    const builder = this._getBuilder();
    switch (this._getKind()) {
      case 'Variable':
        return this.getVariable()?._getLabel() ?? key;
      case 'Function':
      case 'CustomFunction':
        // The opening bracket belongs to the label, so a function titled Round shows as 'Round ('.
        // A missing title falls back to the key.
        return `${builder?._getFunction(key)?.title ?? key} (`;
      case 'CustomOperator':
        return builder?._findInChildren(key, 'Operator')?.getText() || key;
      default:
        return key;
    }
  }

  _getTooltip(): string {
    if (this._bIsNew) {
      return getText('CALCULATION_BUILDER_ADD_NEW');
    }
    const description = this._isFunction()
      ? this._getBuilder()?._getFunction(this.getKey())?.description
      : '';
    // An error's title comes first, then the application's own tooltip, then the function's
    // description, and the label as a last resort.
    return (
      this._getItemError()?.title ?? (this.getTooltip_AsString() || description || this._getLabel())
    );
  }

  _getItemError(): ValidationError | undefined {
    const strip = this._getStrip();
    // Errors are kept by the strip and matched by the item's current position, so the answer can
    // change when tiles move.
    return strip && findError(strip._aErrors, strip.indexOfItem(this));
  }

  // the tile

  _render(rm: RendererInterface): void {
    if (!this._getStrip()) {
      return;
    }
    rm.openStart('div', this).class(this._getClass(!!this._getItemError()));
    // The tile can take focus from code, yet the Tab key passes over it.
    rm.attr('tabindex', '-1').attr('title', this._getTooltip());
    if (this._bIsNew) {
      rm.attr('role', 'button').attr('aria-label', this._getTooltip());
    }
    rm.openEnd();
    this._innerRender(rm);
    rm.close('div');
  }

  _innerRender(rm: RendererInterface): void {
    rm.openStart('div', this.getId('content')).class('kawCalculationBuilderItemContent');
    rm.attr('dir', 'auto').openEnd();
    if (this._bIsNew) {
      rm.icon('kaw-icon://add');
    } else {
      rm.text(this._getLabel());
    }
    rm.close('div');

    if (this.isExpandable()) {
      rm.openStart('div', this.getId('expandbutton'));
      rm.class('kawCalculationBuilderItemExpandButton')
        .attr('tabindex', '-1')
        .attr('role', 'button');
      const title = getText('CALCULATION_BUILDER_EXPAND_BUTTON', [this._getLabel()]);
      rm.attr('title', title).attr('aria-label', title).openEnd();
      rm.icon('kaw-icon://expand-all').close('div');
    }
  }

  _getClass(hasError: boolean): string {
    const isOpen = this._bIsNew || !this.getKey();
    return [
      this._bIsNew ? 'kawCalculationBuilderCancelSelectable' : 'kawCalculationBuilderItem',
      ...(isOpen ? ['kawCalculationBuilderNewItem'] : []),
      ...this._getKindClasses(),
      ...(hasError ? ['kawCalculationBuilderItemErrorSyntax'] : []),
    ].join(' ');
  }

  _getKindClasses(): string[] {
    const prefix = 'kawCalculationBuilderItem';
    // Brackets are told by their key before the kind is asked, so they get the bracket class
    // whatever kind the builder reports.
    if (this._isBracket()) {
      return [`${prefix}Bracket`];
    }
    switch (this._getKind()) {
      case 'Operator': {
        const key = this.getKey().toLowerCase();
        const isLogical = Object.hasOwn(library.CalculationBuilderLogicalOperator, key);
        return [
          `${prefix}Operator`,
          `${prefix}OperatorLength-${this._getLabel().length}`,
          ...(isLogical ? [`${prefix}LogicalOperator`] : []),
        ];
      }
      case 'CustomOperator':
        return [`${prefix}Operator`, `${prefix}CustomOperator`];
      case 'Function':
      case 'CustomFunction':
        return [`${prefix}Function`];
      case 'Literal':
        return [`${prefix}Literal`];
      case 'Variable':
        return [
          `${prefix}Variable`,
          ...(this.isExpandable() ? [`${prefix}VariableSeparator`] : []),
        ];
      default:
        return ['kawCalculationBuilderUnknownItem'];
    }
  }

  /** Shows errors that were found since the tile was written. */
  _showError(): void {
    // Changes the existing element in place, with the same error class and title that a rendering
    // would give. Before the first rendering there is no element and nothing happens.
    const root = this.getDomRef();
    root?.classList.toggle('kawCalculationBuilderItemErrorSyntax', !!this._getItemError());
    root?.setAttribute('title', this._getTooltip());
  }

  // what the user does

  override onclick(event: ControlEvent): void {
    // The two areas are siblings inside the tile; a click on its remaining space does nothing.
    if (event.target.closest('.kawCalculationBuilderItemExpandButton')) {
      this._expandButtonPress();
    } else if (event.target.closest('.kawCalculationBuilderItemContent')) {
      this._buttonPress(event);
    }
  }

  _buttonPress(event: ControlEvent): void {
    const strip = this._getStrip();
    const tile = this.getDomRef();
    if (!strip || !tile || strip._isReadOnly() || strip._bDragging) {
      return;
    }
    // The dialog gets no current item here, which sets adding apart from editing an existing tile.
    if (this._bIsNew) {
      strip._deselect();
      strip._openDialog({ opener: this });
    } else if (event.ctrlKey || event.metaKey) {
      // Ctrl or Cmd is tested before Shift, so it wins when both are held.
      strip._selectItem(tile);
    } else if (event.shiftKey) {
      strip._selectItemsTo(tile);
    } else {
      strip._deselect();
      strip._openDialog({ opener: this, currentItem: this });
    }
  }

  _expandButtonPress(): void {
    const strip = this._getStrip();
    if (strip && !strip._isReadOnly() && !strip._bDragging) {
      this._openExpandConfirmMessageBox();
    }
  }

  _openExpandConfirmMessageBox(): void {
    const text = getText('CALCULATION_BUILDER_EXPAND_MESSAGE_TEXT', [this._getLabel()]);
    MessageBox.show(text, {
      icon: MessageBox.Icon.WARNING,
      title: getText('CALCULATION_BUILDER_EXPAND_MESSAGE_TITLE'),
      actions: [MessageBox.Action.OK, MessageBox.Action.CANCEL],
      // Closing the box without an answer counts as cancelling, since any action but OK just puts
      // the focus back.
      onClose: (action) => {
        if (action === MessageBox.Action.OK) {
          this._expandVariable();
        } else {
          this._getStrip()?._setCorrectFocus();
        }
      },
    });
  }

  _expandVariable(): void {
    // Runs after the user has answered, so strip and position are looked up afresh here.
    const strip = this._getStrip();
    if (strip) {
      // With the definition a + b, a variable at position 2 gives way to five tokens, ( a + b ),
      // at positions 2 to 6. The change is fired after they are in place.
      strip._replaceTokens(strip.indexOfItem(this), 1, this._getExpandedTokens());
      strip._fireChange();
    }
  }

  /** The definition of a variable that has one, in brackets. */
  _getExpandedTokens(): Token[] {
    // Variables inside the definition come over as single tokens and are not expanded in turn. A
    // variable without items yields its own token, so a replacement would leave the expression as
    // it is.
    const definition = this.getVariable()?.getItems() ?? [];
    return definition.length > 0
      ? [{ key: '(' }, ...definition.map((item) => item._getToken()), { key: ')' }]
      : [this._getToken()];
  }

  // a bracket under the pointer shows where its partner is

  override onmouseover(event: ControlEvent): void {
    const strip = this._getStrip();
    if (strip && !strip._bDragging && event.target.closest('.kawCalculationBuilderItemContent')) {
      const items = strip.getItems();
      strip._highlightBrackets(this, findBracketPartner(items, items.indexOf(this)));
    }
  }

  override onmouseout(): void {
    this._getStrip()?._highlightBrackets();
  }

  // the tree

  /** Nothing for an item of a definition. */
  _getStrip(): CalculationBuilderExpression | undefined {
    const parent = this.getParent();
    // The class is told by name because CalculationBuilderExpression is imported as a type alone
    // and does not exist at run time here.
    return parent?.isA('kaw.suite.ui.commons.CalculationBuilderExpression')
      ? (parent as CalculationBuilderExpression)
      : undefined;
  }

  _getBuilder(): CalculationBuilder | undefined {
    return this._getStrip()?._getBuilder();
  }
}
export default CalculationBuilderItem;
