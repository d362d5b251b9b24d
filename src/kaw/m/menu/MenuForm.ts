/**
 * What shows a menu on one kind of device. Each item keeps the control that shows it for as long as it
 * stays in the menu, so an open menu changes in place.
 */
import type { Element } from '../../ui/core/Element.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import type { PointerOffsets } from '../../ui/unified/Menu.ts';
import type { Menu } from '../Menu.ts';
import { MenuItem } from '../MenuItem.ts';
import { MenuItemGroup } from '../MenuItemGroup.ts';
import type { Opener } from '../Popover.ts';

/** What has items of its own. */
export type Level = Menu | MenuItem;

export type Pointer = ControlEvent | MouseEvent | PointerOffsets;

export abstract class MenuForm {
  protected readonly menu: Menu;
  private readonly visuals = new Map<string, Element>();
  private readonly unused = new Set<string>();

  constructor(menu: Menu) {
    this.menu = menu;
  }

  abstract open(opener: Opener, withKeyboard: boolean): void;
  abstract openAt(pointer: Pointer, opener: Opener): void;
  abstract close(): void;
  abstract isOpen(): boolean;
  abstract onPropertyChange(source: Element, name: string, value: unknown): void;

  /** Brings all controls in line with the menu. Those that show nothing any more are destroyed. */
  update(): void {
    for (const id of this.visuals.keys()) {
      this.unused.add(id);
    }
    this.showAll();
    for (const id of this.unused) {
      this.visuals.get(id)?.destroy();
      this.visuals.delete(id);
    }
    this.unused.clear();
  }

  protected abstract showAll(): void;

  /** The control that stands for the source in that role, made when it is first asked for. */
  protected visualOf<Visual extends Element>(
    source: Element,
    role: string,
    create: (id: string) => Visual,
  ): Visual {
    const id = source.getId(role);
    let visual = this.findVisual<Visual>(source, role);
    if (!visual) {
      visual = create(id);
      this.visuals.set(id, visual);
    }
    this.unused.delete(id);
    return visual;
  }

  protected findVisual<Visual extends Element>(source: Element, role: string): Visual | undefined {
    const visual = this.visuals.get(source.getId(role));
    return visual?.isDestroyed() ? undefined : (visual as Visual | undefined);
  }

  protected entriesOf(owner: Level | MenuItemGroup): (MenuItem | MenuItemGroup)[] {
    const entries: unknown[] = owner.getItems();
    return entries
      .filter((entry) => entry instanceof MenuItem || entry instanceof MenuItemGroup)
      .filter((entry) => !entry._bIsBeingDestroyed);
  }

  /** With the items of groups in their places. */
  protected itemsOf(owner: Level | MenuItemGroup): MenuItem[] {
    return this.entriesOf(owner).flatMap((entry) =>
      entry instanceof MenuItem ? entry : this.itemsOf(entry),
    );
  }

  /** Touches only the children that are not in their place. */
  protected arrange(parent: Element, aggregation: string, children: Element[]): void {
    for (const former of parent.getAggregation(aggregation) ?? []) {
      if (!children.includes(former)) {
        parent.removeAggregation(aggregation, former);
      }
    }
    children.forEach((child, index) => {
      if (parent.indexOfAggregation(aggregation, child) !== index) {
        parent.insertAggregation(aggregation, child, index);
      }
    });
  }

  protected withDelegatesOf<Visual extends Element>(item: MenuItem, visual: Visual): Visual {
    for (const { oDelegate, vThis } of item.aDelegates) {
      visual.addEventDelegate(oDelegate, vThis === true ? item : vThis);
    }
    return visual;
  }
}

export default MenuForm;
