/*
 * Shows an expression as tiles and keeps three things in step: the items aggregation, the tiles
 * and delimiters in the DOM, and the places that keys can reach. A full rendering writes the whole
 * row, while _smartRender patches it from a list of tokens; deleting, replacing and expanding go
 * through that patch. Helpers made in init handle selection, dragging, insert buttons, popover and
 * navigation. Dragging is released before its nodes go and started once new ones are there. The
 * parent builder decides on read-only and supplies what the syntax check needs.
 */
import MessageBox from '../../../m/MessageBox.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import { Element as ControlElement } from '../../../ui/core/Element.ts';
import { RenderManager } from '../../../ui/core/RenderManager.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import type { CalculationBuilder } from './CalculationBuilder.ts';
import CalculationBuilderExpressionRenderer from './CalculationBuilderExpressionRenderer.ts';
import { CalculationBuilderItem } from './CalculationBuilderItem.ts';
import checkSyntax, { type Range } from './calculationbuilder/checkSyntax.ts';
import { InsertButtons } from './calculationbuilder/InsertButtons.ts';
import { type DialogSettings, ItemPopover } from './calculationbuilder/ItemPopover.ts';
import { TileDragging } from './calculationbuilder/TileDragging.ts';
import { TileNavigation } from './calculationbuilder/TileNavigation.ts';
import { TileSelection } from './calculationbuilder/TileSelection.ts';
import type { Token, ValidationError } from './calculationbuilder/tokens.ts';
import getText from './util/getText.ts';

/** Where a selection goes: to a delimiter, or one place towards the start or the end. */
export type CalculationBuilderMoveDirection = 'MOUSE' | 'KEY_PREVIOUS' | 'KEY_NEXT';

const PAGE_SIZE = 250;
/** With one of these, the arrow keys move the selection. */
const MOVING: ('ctrl' | 'meta')[] = ['ctrl', 'meta'];

/**
 * The expression as a row of tiles. A delimiter stands before each of them and after the last one:
 * there tiles are dropped and new ones are made.
 */
export class CalculationBuilderExpression extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.CalculationBuilderExpression', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        defaultAggregation: 'items',
        aggregations: {
          items: {
            type: 'kaw.suite.ui.commons.CalculationBuilderItem',
            multiple: true,
            singularName: 'item',
          },
          _newItem: {
            type: 'kaw.suite.ui.commons.CalculationBuilderItem',
            multiple: false,
            visibility: 'hidden',
          },
        },
        events: {
          /** The user has changed the tiles. */
          change: {},
        },
      },
      renderer: CalculationBuilderExpressionRenderer,
    });
  }

  constructor(...args: Arguments<CalculationBuilderExpression>) {
    // The base constructor runs init, which fills the fields below. They are only declared, since
    // a real field definition would reset them to undefined once super returns.
    super(...args);
  }

  /** What the last syntax check has found. Listeners may have added to it. */
  declare _aErrors: ValidationError[];
  /** A drag is under way. */
  declare _bDragging: boolean;
  declare _selection: TileSelection;
  declare _dragging: TileDragging;
  declare _insertButtons: InsertButtons;
  declare _popover: ItemPopover;
  declare _navigation: TileNavigation;

  override init(): void {
    this._aErrors = [];
    this._bDragging = false;
    this._selection = new TileSelection(this);
    this._dragging = new TileDragging(this);
    this._insertButtons = new InsertButtons(this);
    this._popover = new ItemPopover(this);
    this._navigation = new TileNavigation().setCycling(true).setPageSize(PAGE_SIZE);
    // With Ctrl or Meta held, kawnext must not move the focus as well, because _moveByKey uses it
    // for the selection.
    this._navigation.setDisabledModifiers({ kawnext: MOVING });
    this.addDelegate(this._navigation);

    const newItem = new CalculationBuilderItem(this.getId('new'));
    newItem._bIsNew = true;
    this.setAggregation('_newItem', newItem);
  }

  /**
   * The navigation is attached as a delegate and not as a child, so it has to be destroyed by
   * hand.
   */
  override exit(): void {
    this._popover.destroy();
    this._insertButtons.reset();
    this._dragging.release();
    this._navigation.destroy();
  }

  _getBuilder(): CalculationBuilder {
    return this.getParent() as CalculationBuilder;
  }

  _isReadOnly(): boolean {
    return this._getBuilder()._isReadOnly();
  }

  _getNewItem(): CalculationBuilderItem {
    return this.getAggregation('_newItem')!;
  }

  // rendering

  override onBeforeRendering(): void {
    // the popover offers what the application allows now
    this._popover.destroy();
    // Buttons and dragging are tied to nodes that the rendering is about to replace;
    // onAfterRendering starts the dragging again.
    this._insertButtons.reset();
    this._dragging.release();
    this._deselect();
    this._getBuilder()._checkSyntax();
  }

  override onAfterRendering(): void {
    this._dragging.start();
    this._setupKeyboard();
    this._getBuilder()._onExpressionRendered();
  }

  /**
   * The index counts places, not tiles: three tiles have delimiters 0 to 3, where 0 is before the
   * first tile and 3 after the last.
   */
  _renderDelimiter(rm: RendererInterface, index: number): void {
    rm.openStart('div').attr('index', index);
    rm.class('kawCalculationBuilderDelimiter').class('kawCalculationBuilderDroppable').openEnd();
    for (const part of ['Line', 'Circle']) {
      rm.openStart('div').class(`kawCalculationBuilderDroppable${part}`).openEnd().close('div');
    }
    rm.openStart('div').class('kawCalculationBuilderDelimiterNewButton').openEnd();
    const classes = ['kawCalculationBuilderDelimiterNewButtonIcon'];
    rm.icon('kaw-icon://add', [...classes, 'kawCalculationBuilderExpressionKAWFont'], {
      'aria-hidden': true,
    });
    rm.close('div').close('div');
  }

  /** Delimiters and tiles in the order of the row, also those that are selected. */
  _findParts(selector: string): HTMLElement[] {
    return Array.from(this.getDomRef()?.querySelectorAll<HTMLElement>(selector) ?? []);
  }

  _getDelimiters(): HTMLElement[] {
    return this._findParts('.kawCalculationBuilderDelimiter');
  }

  // the tokens

  _getKeys(): Token[] {
    return this.getItems().map((item) => item._getToken());
  }

  /** Changes only the tiles that differ: the user may be typing the text of the expression. */
  _smartRender(tokens: Token[]): void {
    const items = this.getItems();
    // Selected tiles sit in a container of their own. _removeTile and _addTiles rely on tiles and
    // delimiters being siblings in the row, so the selection is dissolved first.
    this._deselect();

    // Tiles are compared by position. Going from a + b to a * b + c, the first three are kept,
    // only the second is rewritten, and two are added at the end.
    tokens.slice(0, items.length).forEach((token, index) => {
      if (items[index]._setToken(token)) {
        this._updateTile(items[index]);
      }
    });
    for (const item of items.slice(tokens.length)) {
      this._removeTile(item);
    }
    this._addTiles(tokens.slice(items.length));
    if (this.getDomRef()) {
      this._setupKeyboard();
    }
  }

  /** The strip is about to be rendered, or not shown at all. */
  _setItems(tokens: Token[]): void {
    // The flag holds back a rerendering, here as in _addItems, so nothing on the screen changes
    // until the strip is rendered for another reason.
    this.destroyAggregation('items', true);
    this._addItems(tokens);
  }

  /** Takes the place of `count` tokens. */
  _replaceTokens(index: number, count: number, tokens: Token[]): void {
    // An empty list deletes and a count of 0 inserts. With a + b, index 1, count 2 and no tokens,
    // only a is left.
    this._smartRender(this._getKeys().toSpliced(index, count, ...tokens));
  }

  _updateTile(item: CalculationBuilderItem): void {
    const tile = item.getDomRef();
    if (tile) {
      // The whole class list is replaced, so a class toggled on from elsewhere, like that of a
      // bracket pair, lasts only if _getClass names it.
      tile.className = item._getClass(false);
      tile.title = item._getTooltip();
      writeInto(tile, (rm) => item._innerRender(rm));
    }
  }

  _removeTile(item: CalculationBuilderItem): void {
    const tile = item.getDomRef();
    if (tile) {
      // A tile goes together with the delimiter after it, so delimiter 0 stays even when the row
      // gets empty. _smartRender removes from the end only, and the remaining indexes stay right.
      const delimiter = tile.nextElementSibling as HTMLElement;
      this._dragging.release([tile, delimiter]);
      delimiter.remove();
      tile.remove();
    }
    this.removeAggregation('items', item, true);
    item.destroy(true);
  }

  _addItems(tokens: Token[]): CalculationBuilderItem[] {
    return tokens.map((token) => {
      const item = new CalculationBuilderItem();
      item._setToken(token);
      this.addAggregation('items', item, true);
      return item;
    });
  }

  _addTiles(tokens: Token[]): void {
    const items = this._addItems(tokens);
    const root = this.getDomRef();
    const last = this._getDelimiters().at(-1);
    // Without a rendered row the items are kept in the aggregation alone, and the next rendering
    // writes their tiles.
    if (!root || !last || items.length === 0) {
      return;
    }
    // Counted among all children of the root, including the container for selected tiles. New
    // tiles land right behind the last delimiter, ahead of the hidden new item.
    const place = Array.from(root.children).indexOf(last) + 1;
    // The items are added already, so this is the old count plus one. Three tiles and two new ones
    // give 5 - 2 + 1 = 4: the new delimiters get 4 and 5.
    const index = this.getItems().length - items.length + 1;
    writeInto(
      root,
      (rm) =>
        items.forEach((item, each) => {
          item._render(rm);
          this._renderDelimiter(rm, index + each);
        }),
      place,
    );
    this._dragging.start();
  }

  // the syntax check

  _validateSyntax(range?: Range): ValidationError[] {
    const builder = this._getBuilder();
    const tokens = this.getItems().map((item) => ({ key: item.getKey(), kind: item._getKind() }));
    return checkSyntax(tokens, (token) => builder._getCheckedParametersCount(token), range);
  }

  _printErrors(): void {
    for (const item of this.getItems()) {
      item._showError();
    }
  }

  /** Shows which two belong together. Without a partner, no bracket stands out. */
  _highlightBrackets(bracket?: CalculationBuilderItem, partner?: CalculationBuilderItem): void {
    for (const item of this.getItems()) {
      const isOn = !!partner && (item === bracket || item === partner);
      item.getDomRef()?.classList.toggle('kawCalculationBuilderBracket', isOn);
    }
  }

  // the selection

  _selectItem(tile: Element): void {
    this._selection.toggle(tile);
  }

  _selectItemsTo(tile: Element): void {
    this._selection.extendTo(tile);
  }

  _selectItems(tiles: Element[]): void {
    this._selection.take(tiles);
  }

  _deselect(): void {
    this._selection.clear();
  }

  /** The index is that of the delimiter to which the pointer takes the selection. */
  _moveItems(direction: CalculationBuilderMoveDirection, index = 0): void {
    const { first, last } = this._selection;
    // Delimiter first is right before the selection and last + 1 right after it, so one step
    // passes one tile. With tiles 1 and 2 selected, the targets are 0 and 4. At the start of the
    // row the target becomes -1; change is fired only if moveTo reports a move.
    const target = { MOUSE: index, KEY_PREVIOUS: first - 1, KEY_NEXT: last + 2 }[direction];
    if (this._selection.moveTo(target)) {
      this._fireChange();
    }
  }

  /** The tiles are in that order already. */
  _setOrder(items: CalculationBuilderItem[]): void {
    this.removeAllAggregation('items', true);
    for (const item of items) {
      this.addAggregation('items', item, true);
    }
    // Delimiters still carry the numbers of their former places, so they are numbered anew in the
    // order of the DOM.
    this._getDelimiters().forEach((delimiter, index) => {
      delimiter.setAttribute('index', String(index));
    });
    this._setupKeyboard();
  }

  _handleDelete(): void {
    if (this._selection.isEmpty()) {
      return;
    }
    MessageBox.show(getText('CALCULATION_BUILDER_DELETE_MESSAGE_TEXT'), {
      icon: MessageBox.Icon.WARNING,
      title: getText('CALCULATION_BUILDER_DELETE_MESSAGE_TITLE'),
      actions: [MessageBox.Action.YES, MessageBox.Action.CANCEL],
      // The answer comes later, when the selection may have changed or be empty, so it is read
      // here and not before the box opens. Both ends count: tiles 2 to 4 make 4 - 2 + 1 = 3
      // tokens.
      onClose: (action) => {
        const { first, last } = this._selection;
        if (action === MessageBox.Action.YES && !this._selection.isEmpty()) {
          this._replaceTokens(first, last - first + 1, []);
          this._fireChange();
        }
        this._setCorrectFocus();
      },
    });
  }

  _fireChange(): void {
    this.fireChange();
  }

  /**
   * Each item yields a list of tokens, joined in row order. The change event is fired even if no
   * tile has altered.
   */
  _expandAllVariables(): void {
    this._smartRender(this.getItems().flatMap((item) => item._getExpandedTokens()));
    this._fireChange();
  }

  // the popover of an item

  _openDialog(settings: DialogSettings): void {
    this._popover.open(settings);
  }

  _instantClose(): void {
    this._popover.close();
  }

  // pointer and keys

  override onclick(event: ControlEvent): void {
    this._insertButtons.press(event);
  }

  override onmouseover(event: ControlEvent): void {
    this._insertButtons.enter(event);
  }

  override onmouseout(event: ControlEvent): void {
    this._insertButtons.leave(event);
  }

  /**
   * Has to run whenever tiles come, go or change their order, since the navigation works on the
   * list of nodes handed over here. An expand button is a place of its own.
   */
  _setupKeyboard(): void {
    const parts = '.kawCalculationBuilderItem, .kawCalculationBuilderItemExpandButton, ';
    const places = this._findParts(`${parts}.kawCalculationBuilderCancelSelectable`);
    this._navigation.updateReferences(this.getDomRef(), places);
  }

  /** The focus goes back to where it was in the row. */
  _setCorrectFocus(): void {
    const places = this._navigation.getItemDomRefs();
    (this._navigation.getFocusedDomRef() ?? places[0])?.focus();
  }

  override onkawselect(event: ControlEvent): void {
    this._handleEnter(event);
  }

  override onkawselectmodifiers(event: ControlEvent): void {
    this._handleEnter(event);
  }

  /**
   * In a read-only strip, or where no item owns the target, the event is left untouched. The
   * expand button lies within its item, so it is tested before the press of the tile itself.
   */
  _handleEnter(event: ControlEvent): void {
    const item = ControlElement.closestTo<CalculationBuilderItem>(event.target);
    if (this._isReadOnly() || !item?.isA('kaw.suite.ui.commons.CalculationBuilderItem')) {
      return;
    }
    event.preventDefault();
    if (event.target.closest('.kawCalculationBuilderItemExpandButton')) {
      item._expandButtonPress();
    } else {
      item._buttonPress(event);
    }
  }

  override onkawdelete(): void {
    this._handleDelete();
  }

  override onkawbackspace(): void {
    this._handleDelete();
  }

  override onkawnextmodifiers(event: ControlEvent): void {
    this._moveByKey(event);
  }

  override onkawpreviousmodifiers(event: ControlEvent): void {
    this._moveByKey(event);
  }

  /**
   * Both arrow handlers lead here, and isForward takes the direction from the event. With only
   * Shift or Alt held, nothing is moved or prevented.
   */
  _moveByKey(event: ControlEvent): void {
    if ((event.ctrlKey || event.metaKey) && !this._isReadOnly()) {
      event.preventDefault();
      this._moveItems(TileNavigation.isForward(event) ? 'KEY_NEXT' : 'KEY_PREVIOUS');
    }
  }
}

/** Without a place, in place of what is there. */
function writeInto(target: Element, write: (rm: RenderManager) => void, place?: number): void {
  const rm = new RenderManager();
  write(rm);
  rm.flush(target, true, place);
  rm.destroy();
}

export default CalculationBuilderExpression;
