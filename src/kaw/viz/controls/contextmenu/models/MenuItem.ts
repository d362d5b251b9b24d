/*
 * Holds what the menu needs to know of one entry and the function that runs on a click.
 * ContextMenu asks isVisible and supportPropertyZone first, then reads text, icon and tooltip, and
 * calls the click handler later. Subclasses override the tests, while plain instances get
 * functions through the constructor. Text, icon and visibility functions run with the item's scope
 * as this.
 */
import type VizModel from '../../runtime/VizModel.ts';
import type VizProxy from '../../runtime/VizProxy.ts';

type Type = string | null | undefined;
type Zone = string | null | undefined;
type OfPlace<Result> = (type: Type, zone: Zone) => Result;

/** They answer the present ones: the menu can be on another chart by the time an item is used. */
export type ModelProvider = () => VizModel;
export type ProxyProvider = () => VizProxy;

/** An entry of the chart's menu: when it is offered, and what it does. */
export class MenuItem {
  private readonly _name: string;
  private readonly _text: string;
  /**
   * Once set, it takes precedence over the fixed text and is asked on each reading.
   */
  private _textFunc: (() => string) | undefined;
  private readonly _icon: OfPlace<string | undefined> | null | undefined;
  private readonly _isVisible: OfPlace<boolean> | null | undefined;
  private _clickHandler: OfPlace<void> | null | undefined;
  private _tooltip: string | undefined;
  /**
   * The item itself, until a caller sets another scope.
   */
  private _scope: unknown = this;
  protected _isCheckable = false;

  constructor(
    name: string,
    text = '',
    icon?: OfPlace<string | undefined> | null,
    isVisible?: OfPlace<boolean> | null,
    clickHandler?: OfPlace<void> | null,
    tooltip?: string,
  ) {
    this._name = name;
    this._text = text;
    this._icon = icon;
    this._isVisible = isVisible;
    this._clickHandler = clickHandler;
    this._tooltip = tooltip;
  }

  name(): string {
    return this._name;
  }

  scope(): unknown;
  scope(scope: unknown): this;
  scope(...given: [] | [unknown]) {
    // The number of arguments tells reading from writing, so scope(undefined) sets the scope to
    // undefined and returns the item. The handler and the tooltip below work the same way.
    if (given.length === 0) {
      return this._scope;
    }
    [this._scope] = given;
    return this;
  }

  text(): string {
    return this._textFunc ? this._textFunc.call(this._scope) : this._text;
  }

  textFunc(text: () => string): this {
    this._textFunc = text;
    return this;
  }

  clickHandler(): OfPlace<void> | null | undefined;
  clickHandler(handler: OfPlace<void>): this;
  clickHandler(...given: [] | [OfPlace<void>]) {
    if (given.length === 0) {
      return this._clickHandler;
    }
    [this._clickHandler] = given;
    return this;
  }

  icon(type: Type, zone: Zone): string | null | undefined {
    return this._icon ? this._icon.call(this._scope, type, zone) : null;
  }

  /** Most entries are about the chart as a whole. */
  supportPropertyZone(_type: Type, zone: Zone): boolean {
    // Just null and undefined mean the whole chart. An empty string is a zone like any other and
    // is refused.
    return zone === null || zone === undefined;
  }

  isVisible(type: Type, zone: Zone): boolean {
    // An item without a test of its own is visible.
    return this._isVisible ? this._isVisible.call(this._scope, type, zone) : true;
  }

  isCheckable(): boolean {
    return this._isCheckable;
  }

  tooltip(): string | undefined;
  tooltip(text: string): this;
  tooltip(...given: [] | [string]) {
    if (given.length === 0) {
      return this._tooltip;
    }
    [this._tooltip] = given;
    return this;
  }
}
export default MenuItem;
