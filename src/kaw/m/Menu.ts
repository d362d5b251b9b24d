import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { type Change, ManagedObjectWatcher } from '../ui/base/ManagedObjectWatcher.ts';
import { Control } from '../ui/core/Control.ts';
import { Element } from '../ui/core/Element.ts';
import Device from '../ui/Device.ts';
import heldKey from '../ui/events/heldKey.ts';
import type { Menu as PopupMenu } from '../ui/unified/Menu.ts';
import type { MenuItem } from './MenuItem.ts';
import type { MenuForm, Pointer } from './menu/MenuForm.ts';
import type { Opener } from './Popover.ts';
import PopupOwnerRenderer from './popup/PopupOwnerRenderer.ts';
import './library.ts';

/** A tree of items, shown as popup menus or, on a phone, as the pages of a dialog. */
export class Menu extends Control {
  static {
    declareClass(this, 'kaw.m.Menu', {
      metadata: {
        library: 'kaw.m',
        properties: {
          /** Of the first page on a phone. */
          title: { type: 'string', defaultValue: '' },
        },
        defaultAggregation: 'items',
        aggregations: {
          items: { type: 'kaw.m.IMenuItem', multiple: true, singularName: 'item', bindable: true },
          _dialog: { type: 'kaw.m.Dialog', multiple: false, visibility: 'hidden' },
          _menu: { type: 'kaw.ui.unified.Menu', multiple: false, visibility: 'hidden' },
        },
        events: {
          /** An item without sub-items was chosen. Its own "press" follows. */
          itemSelected: { parameters: { item: { type: 'kaw.m.MenuItem' } } },
          beforeClose: { allowPreventDefault: true },
          closed: {},
        },
      },
      renderer: PopupOwnerRenderer,
    });
  }

  constructor(...args: Arguments<Menu>) {
    super(...args);
  }

  /** Built at the first opening, and kept in step from then on. */
  declare _form: MenuForm | undefined;
  declare _watcher: ManagedObjectWatcher | undefined;

  override exit(): void {
    this._watcher?.disconnect();
  }

  /** Opened with the keyboard, also by a key that has pressed the opener, it starts at its first item. */
  openBy(opener: Opener, withKeyboard = isPressedByKey(opener)): this {
    this._getForm().open(opener, withKeyboard);
    return this;
  }

  openAsContextMenu(pointer: Pointer, opener: Opener): this {
    this._getForm().openAt(pointer, opener);
    return this;
  }

  close(): this {
    this._form?.close();
    return this;
  }

  isOpen(): boolean {
    return !!this._form?.isOpen();
  }

  /** Its parent doesn't show it. */
  override invalidate(): void {}

  /** The root popup menu, where there is one. */
  _getMenu(): PopupMenu | null {
    return this.getAggregation('_menu') ?? null;
  }

  _choose(item: MenuItem, selected: boolean, isLeaf: boolean): void {
    item.setSelected(selected);
    if (isLeaf) {
      this.fireItemSelected({ item });
    }
    item.firePress();
  }

  _askToClose(event: { preventDefault(): void }): void {
    if (!this.fireBeforeClose()) {
      event.preventDefault();
    }
  }

  _getForm(): MenuForm {
    if (!this._form) {
      const Form = Device.system.phone
        ? kaw.ui.requireSync('kaw/m/menu/PhoneForm')
        : kaw.ui.requireSync('kaw/m/menu/PopupForm');
      this._form = new Form(this);
      this._watcher = new ManagedObjectWatcher((change) => this._onChange(change));
      this._form.update();
      this._watchAll();
    }
    return this._form;
  }

  _onChange({ type, object, name, current }: Change): void {
    this._form?.update();
    if (type === 'property') {
      this._form?.onPropertyChange(object as Element, name, current);
    } else {
      this._watchAll();
    }
  }

  _watchAll(): void {
    const entries: Element[] = this.getItems();
    this._watcher?.disconnect();
    this._watcher?.observe(this, { properties: ['title'], aggregations: ['items'] });
    for (const element of entries.flatMap((entry) => [entry, ...entry.findElements(true)])) {
      this._watcher?.observe(element, { properties: true, aggregations: true });
    }
  }
}

export default Menu;

function isPressedByKey(opener: Opener): boolean {
  return heldKey.hasPressed(opener instanceof Element ? opener.getFocusDomRef() : opener);
}
