import type { ResourceBundle } from '../base/i18n/ResourceBundle.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { ManagedObject } from '../ui/base/ManagedObject.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import type { Icon } from '../ui/core/Icon.ts';
import { Lib } from '../ui/core/Lib.ts';
import coreLibrary from '../ui/core/library.ts';
import MessageType from '../ui/core/message/MessageType.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { PropertyBinding } from '../ui/model/PropertyBinding.ts';
import type { Button } from './Button.ts';
import type { CheckBox } from './CheckBox.ts';
import type { GroupHeaderListItem } from './GroupHeaderListItem.ts';
import type { ListBase } from './ListBase.ts';
import ListItemBaseRenderer from './ListItemBaseRenderer.ts';
import type { ListMode } from './library.ts';
import accessibilityText from './list/accessibilityText.ts';
import describeRow from './list/describeRow.ts';
import type { RowControls } from './list/RowControls.ts';
import { RowInput } from './list/RowInput.ts';
import tabbablesIn from './list/tabbablesIn.ts';
import type { RadioButton } from './RadioButton.ts';
import getText from './shared/getText.ts';
import './library.ts';

/** What a row can tell its list: the list has an operation "onItem" and the name for each. */
type Report = {
  [Name in keyof ListBase]: Name extends `onItem${infer Rest}` ? Rest : never;
}[keyof ListBase] &
  string;

type Details<Name extends Report> = ListBase[`onItem${Name}` & keyof ListBase] extends (
  item: ListItemBase,
  ...details: infer Rest
) => void
  ? Rest
  : never;

/** The base of all rows of lists and tables: type, selection, highlight, and what users do with a row. */
export class ListItemBase extends Control {
  static {
    declareClass(this, 'kaw.m.ListItemBase', {
      metadata: {
        library: 'kaw.m',
        properties: {
          type: { type: 'kaw.m.ListType', defaultValue: 'Inactive' },
          selected: { type: 'boolean', defaultValue: false },
          /** A message type or an indication colour. */
          highlight: { type: 'string', defaultValue: 'None' },
          /** What screen readers say for the highlight. */
          highlightText: { type: 'string', defaultValue: '' },
          unread: { type: 'boolean', defaultValue: false },
          counter: { type: 'int', defaultValue: 0 },
          /** The row is the one to which the user has navigated. */
          navigated: { type: 'boolean', defaultValue: false },
        },
        associations: {
          ariaLabelledBy: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'ariaLabelledBy',
          },
        },
        events: { tap: {}, press: {}, detailTap: {}, detailPress: {} },
      },
      renderer: ListItemBaseRenderer,
    });
    Object.assign(this.prototype, {
      TagName: 'li',
      DetailIconURI: 'kaw-icon://edit',
      NavigationIconURI: 'kaw-icon://slim-arrow-right',
    });
  }

  static getAccessibilityText = accessibilityText.ofControl;
  static getDefaultAccessibilityInfo = accessibilityText.infoOfElement;

  declare TagName: string;
  declare DetailIconURI: string;
  declare NavigationIconURI: string;
  /** Ids of the cells, which a row with a pop-in owns. */
  declare aAriaOwns: string[] | undefined;
  declare _isActive: boolean;
  /** Of the entry that the user has deleted here. */
  declare _deletedPath: string | undefined;
  /** The user has pressed Enter in the field that has the focus. */
  declare _hasConfirmed: boolean | undefined;
  // Most rows never need these two, so they are made on first use.
  declare _controls: RowControls | undefined;
  declare _input: RowInput | undefined;

  constructor(...args: Arguments<ListItemBase>) {
    super(...args);
  }

  override exit(): void {
    this._controls?.destroy();
    this._input?.destroy();
  }

  // the list

  getList(): ListBase | undefined {
    const parent = this.getParent<ListBase>();
    return parent?.isA('kaw.m.ListBase') ? parent : undefined;
  }

  getListProperty(name: 'showUnread' | 'modeAnimationOn'): boolean | undefined;
  getListProperty(name: 'lastMode' | 'ariaRole'): string | undefined;
  getListProperty(name: 'showUnread' | 'modeAnimationOn' | 'lastMode' | 'ariaRole') {
    const list = this.getList();
    if (name === 'lastMode') {
      return list?.getLastMode();
    }
    return name === 'ariaRole' ? list?.getAriaRole() : list?.getProperty(name);
  }

  informList<Name extends Report>(name: Name, ...details: Details<Name>): void {
    const list = this.getList();
    if (list) {
      Reflect.apply(Reflect.get(list, `onItem${name}`), list, [this, ...details]);
    }
  }

  override setParent(parent: ManagedObject | null, name?: string | null, suppress?: boolean): this {
    if (this.sParentAggregationName === 'items') {
      this.informList('Removed');
    }
    super.setParent(parent, name, suppress);
    if (name === 'items') {
      this.informList('Inserted', this.getSelected());
    }
    return this;
  }

  override setVisible(visible: boolean | null | undefined): this {
    const before = this.getVisible();
    this.setProperty('visible', visible);
    if (this.getVisible() !== before) {
      this.informList('VisibilityChange');
    }
    return this;
  }

  getBindingContextPath(): string | undefined {
    return this.getBindingContext(this.getList()?.getBindingInfo('items')?.model)?.getPath();
  }

  /** Who deletes one by the key goes on with the next. */
  override _passesFocusOn(): boolean {
    const path = this._deletedPath;
    this._deletedPath = undefined;
    return (path !== undefined && path === this.getBindingContextPath()) || super._passesFocusOn();
  }

  override _endTyping(modelName?: string, isEntryGone?: boolean): void {
    if (isEntryGone) {
      this.getList()?._rowMenu.leave(this);
      this.getList()?._swipe.leave(this);
    }
    super._endTyping(modelName, isEntryGone);
  }

  isGroupHeader(): this is GroupHeaderListItem {
    return false;
  }

  // selection

  /** The list's mode as it applies to this row. Outside a list there is none, and any selection goes. */
  getMode(): ListMode | '' {
    return this.getList()?.getMode() ?? '';
  }

  isSelectable(): boolean {
    const mode = this.getMode();
    return mode !== 'None' && mode !== 'Delete';
  }

  /** Whether a press on the row itself selects it. */
  isIncludedIntoSelection(): boolean {
    return this.getMode() === 'SingleSelectMaster';
  }

  isSelectedBoundTwoWay(): boolean {
    return this.getBinding<PropertyBinding>('selected')?.getBindingMode() === 'TwoWay';
  }

  isSelectedBoundOneWay(): boolean {
    return this.isBound('selected') && !this.isSelectedBoundTwoWay();
  }

  /** Shows at once, without a rendering. */
  setSelected(value: boolean | null | undefined, withoutReport?: boolean): this {
    const selected: boolean = this.validateProperty('selected', value);
    if (!this.isSelectable() || selected === this.getSelected()) {
      return this;
    }
    if (!withoutReport) {
      this.informSelectedChange(selected);
    }
    this._controls?.showSelected(selected);
    this.updateSelectedDOM(selected, this.getDomRef());
    this.setProperty('selected', selected, true);
    this.informList('AfterSelectedChange', selected);
    return this;
  }

  informSelectedChange(selected: boolean): void {
    this.informList('SelectedChange', selected);
  }

  updateSelectedDOM(selected: boolean, root: HTMLElement | null): void {
    root?.classList.toggle('kawMLIBSelected', selected);
    if (root?.hasAttribute('aria-selected')) {
      root.setAttribute('aria-selected', String(selected));
    }
  }

  // type and state

  setHighlight(value: string | null | undefined): this {
    const highlight = value ?? 'None';
    if (
      !Object.hasOwn(MessageType, highlight) &&
      !Object.hasOwn(coreLibrary.IndicationColor, highlight)
    ) {
      throw new Error(
        `"${highlight}" is not a value of the enums kaw/ui/core/message/MessageType or ` +
          `kaw.ui.core.IndicationColor for property "highlight" of ${this}`,
      );
    }
    return this.setProperty('highlight', highlight);
  }

  hasActiveType(): boolean {
    return this.getType() !== 'Inactive' && this.getType() !== 'Detail';
  }

  /** Whether it shows a control for its type. */
  _needsTypeColumn(): boolean {
    return this.getVisible() && this.getType() !== 'Inactive' && this.getType() !== 'Active';
  }

  /** Whether a press does anything. With the flag, selecting by a press counts too. */
  isActionable(withSelection?: boolean): boolean {
    return this.hasActiveType() || (!!withSelection && this.isIncludedIntoSelection());
  }

  /** Shows that the row is being pressed. */
  setActive(isActive: boolean): this {
    if (isActive !== !!this._isActive) {
      this._isActive = isActive;
      for (const element of this._getElements()) {
        element.classList.toggle('kawMLIBActive', isActive);
      }
    }
    return this;
  }

  /** The elements in the row that the Tab key reaches; with the flag, only those of the content. */
  getTabbables(contentOnly?: boolean): HTMLElement[] {
    const content = contentOnly ? this.getDomRef('content') : null;
    return (content ? [content] : this._getElements()).flatMap(tabbablesIn);
  }

  /** The elements that make up the row. */
  _getElements(): HTMLElement[] {
    const root = this.getDomRef();
    return root ? [root] : [];
  }

  // the controls beside the content; without `create`, only one that exists

  getModeControl(create?: boolean): Button | CheckBox | RadioButton | undefined {
    const mode = this.getMode();
    if (mode === 'Delete') {
      return this.getDeleteControl(create);
    }
    if (mode === 'MultiSelect') {
      return this.getMultiSelectControl(create);
    }
    const hasRadio = mode.includes('SingleSelect') && mode !== 'SingleSelectMaster';
    return hasRadio ? this._getControls().getSingleSelect(create) : undefined;
  }

  getTypeControl(create?: boolean): Button | Icon | undefined {
    if (this.getType() === 'Navigation') {
      return this.getNavigationControl(create);
    }
    return this.getType().startsWith('Detail') ? this.getDetailControl(create) : undefined;
  }

  getDeleteControl(create?: boolean): Button | undefined {
    return this._getControls().getDelete(create);
  }

  getDetailControl(create?: boolean): Button | undefined {
    return this._getControls().getDetail(create);
  }

  getNavigationControl(create?: boolean): Icon | undefined {
    return this._getControls().getNavigation(create);
  }

  getMultiSelectControl(create?: boolean): CheckBox | undefined {
    return this._getControls().getMultiSelect(create);
  }

  _getControls(): RowControls {
    this._controls ??= new (kaw.ui.requireSync('kaw/m/list/RowControls'))(this);
    return this._controls;
  }

  // what screen readers say

  getAccessibilityType(): string | undefined {
    return getText('ACC_CTR_TYPE_LISTITEM');
  }

  getAccessibilityDescription(bundle: ResourceBundle): string {
    return describeRow(this, bundle);
  }

  /** Hook: the content as a text. Rows without it leave the reading to the screen reader. */
  getContentAnnouncement?(bundle: ResourceBundle): string;

  getGroupAnnouncement(): string {
    return this.getList()?._positions.getHeaderOf(this)?.getTitle() ?? '';
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    const description = this.getAccessibilityDescription(Lib.getResourceBundleFor('kaw.m'));
    return { type: this.getAccessibilityType() ?? '', description, focusable: true };
  }

  // events

  override onAfterRendering(): void {
    this.informList('DOMUpdate');
  }

  override ontouchstart(event: ControlEvent): void {
    this._getInput().startPress(event);
  }

  override ontouchmove(_event: ControlEvent): void {
    this.setActive(false);
  }

  override ontouchend(_event: ControlEvent): void {
    this.setActive(false);
  }

  override ontouchcancel(_event: ControlEvent): void {
    this.setActive(false);
  }

  override ontap(event: ControlEvent): void {
    this._getInput().tap(event);
  }

  override onkawspace(event: ControlEvent): void {
    this._getInput().space(event);
  }

  override onkawenter(event: ControlEvent): void {
    this._hasConfirmed = true;
    this._getInput().enter(event);
  }

  override onkawdelete(event: ControlEvent): void {
    this._getInput().delete(event);
  }

  override onkeydown(event: ControlEvent): void {
    this._getInput().keyDown(event);
  }

  override onkeyup(event: ControlEvent): void {
    this.informList('KeyUp', event);
  }

  override onkawup(event: ControlEvent): void {
    this._getInput().arrow(event);
  }

  override onkawdown(event: ControlEvent): void {
    this._getInput().arrow(event);
  }

  override onkawupmodifiers(event: ControlEvent): void {
    this.informList('UpDownModifiers', event, -1);
  }

  override onkawdownmodifiers(event: ControlEvent): void {
    this.informList('UpDownModifiers', event, 1);
  }

  override oncontextmenu(event: ControlEvent): void {
    if (!event.isMarked()) {
      this.informList('ContextMenu', event);
    }
  }

  override onfocusin(event: ControlEvent): void {
    this._hasConfirmed = false;
    if (!event.isMarked()) {
      this.informList('FocusIn', event.srcControl, event);
    }
  }

  override onfocusout(event: ControlEvent): void {
    this.getList()?.removeInvisibleTextAssociation(event.target);
  }

  /** Who has confirmed begins no text there. A row that goes later would move the next one from under their pointer. */
  override _hasEnteredField(): boolean {
    return !this._hasConfirmed && super._hasEnteredField();
  }

  _getInput(): RowInput {
    this._input ??= new RowInput(this);
    return this._input;
  }
}
export default ListItemBase;
