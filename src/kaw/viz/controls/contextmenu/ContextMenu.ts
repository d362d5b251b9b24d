/*
 * Builds the context menu of a chart from configured names, entries of the host and the items that
 * stand behind them. The constructor fills a map of items by name. On show, typeHelp picks the
 * names that suit the chart type, and _describe drops those whose item refuses the type or zone
 * and turns the rest into descriptors for the menu view. A click comes back through _run, which
 * calls the item's handler and then reports the new state of certain built-in entries. Names link
 * these steps, so layout, map and STATES have to spell them alike.
 */
import GlobalConfig from '../common/config/GlobalConfig.ts';
import type { UIConfig } from '../common/records.ts';
import className from '../common/utils/className.ts';
import VizControlBase from '../common/VizControlBase.ts';
import ContextMenuEvent from './ContextMenuEvent.ts';
import menuItemTable from './menuItemTable.ts';
import DataLabelMenuItem from './models/DataLabelMenuItem.ts';
import DirectionMenuItem from './models/DirectionMenuItem.ts';
import LegendMenuItem from './models/LegendMenuItem.ts';
import MBCLegendMenuItem from './models/MBCLegendMenuItem.ts';
import MenuItem from './models/MenuItem.ts';
import MNDMenuItem from './models/MNDMenuItem.ts';
import SetAxisScaleMenuItem from './models/SetAxisScaleMenuItem.ts';
import ShowHideNegativeMenuItem from './models/ShowHideNegativeMenuItem.ts';
import ShowHideTitleMenuItem from './models/ShowHideTitleMenuItem.ts';
import StackingMenuItem from './models/StackingMenuItem.ts';
import Menu from './views/Menu.ts';
import type { MenuItemDescriptor } from './views/MenuItemView.ts';

type Type = string | null | undefined;
type Zone = string | null | undefined;

/** An entry that the host configures. The name "blank" stands for a separator. */
export interface CustomizedItem {
  name: string;
  text?: string;
  isVisible?: (type: Type, zone: Zone) => boolean;
  /**
   * Called with the item's scope as this, before the event named after the entry goes out.
   */
  click?: (type: Type, zone: Zone) => void;
  /**
   * Entries at every depth share one map of names, so a name used twice leads to the item added
   * last.
   */
  submenu?: CustomizedItem[];
}

type LayoutEntry = string | { name: string; submenu: LayoutEntry[] };

const SEPARATOR = 'blank';
const nameOf = (entry: LayoutEntry) => (typeof entry === 'string' ? entry : entry.name);

/** What an entry can tell of the chart. */
type StatefulItem = MenuItem & {
  isChecked?(type: Type): boolean;
  getDirection?(): unknown;
  getStacking?(): unknown;
};

/** Entries whose state is told after they have run, and how that is read. */
const STATES: Readonly<Record<string, (item: StatefulItem, type: Type) => unknown>> = {
  legend: (item, type) => item.isChecked?.(type),
  datalabels: (item, type) => item.isChecked?.(type),
  title: (item, type) => item.isChecked?.(type),
  negative: (item, type) => item.isChecked?.(type),
  // Direction and stacking are asked without the type the menu was opened for, since switching
  // them changes that type.
  direction: (item) => item.getDirection?.(),
  stacking: (item) => item.getStacking?.(),
};

/** The menu of a chart. It is made anew each time, for the type of the chart and the part below the pointer. */
export class ContextMenu extends VizControlBase {
  static {
    className(this, 'kaw.viz.controls.contextmenu.ContextMenu');
  }

  private readonly _items = new Map<string, MenuItem>();
  private readonly _customized: LayoutEntry[];
  private readonly _menu = new Menu();

  constructor(element: HTMLElement | JQuery<HTMLElement>, uiConfig?: UIConfig) {
    super(
      element,
      uiConfig ?? GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_CONTEXTMENU),
    );
    const [model, proxy] = [() => this._vizModel(), () => this._vizProxy()];
    const chooseColors = () =>
      this._dispatchEvent(new ContextMenuEvent(ContextMenuEvent.REQUEST_LEGEND_COLOR, this));

    this._uiConfig.contextMenuAssetFolderPath = `${GlobalConfig.defaultAssetsRoot()}/common/assets`;
    for (const item of [
      new DataLabelMenuItem(model, proxy),
      new LegendMenuItem(model, proxy),
      new DirectionMenuItem(model),
      new StackingMenuItem(model),
      new MBCLegendMenuItem(model, proxy).clickHandler(chooseColors),
      new MNDMenuItem(model),
      new SetAxisScaleMenuItem(model, proxy),
      new ShowHideTitleMenuItem(model, proxy),
      new ShowHideNegativeMenuItem(model, proxy),
    ]) {
      this.addMenuItem(item);
    }
    // Runs after the built-in items are in the map, so that a host entry of the same name takes
    // over.
    this._customized = this._customize(this._uiConfig.customizedMenu);
  }

  /** What the menu offers for charts of the type. */
  static typeHelp(
    type: Type,
    { menu, customizedMenu }: { menu?: string[][]; customizedMenu?: LayoutEntry[] },
  ): LayoutEntry[] {
    // With the groups [direction, stacking] and [title], and a type that supports just the title,
    // the groups become [] and [title] and the result is [blank, title]. That leading separator is
    // left for withoutIdleSeparators to remove. Host entries follow without a separator before
    // them and are not tested against the type here.
    const groups = (menu ?? []).map((group) =>
      group.filter((name) => menuItemTable.supports(name, type)),
    );
    return [
      ...groups.flatMap((group, index) => (index > 0 ? [SEPARATOR, ...group] : group)),
      ...(customizedMenu ?? []),
    ];
  }

  /** At the point of the element, for the part of the chart below it, if that has a name. */
  override show(point?: { pageX: number; pageY: number }, zone?: Zone): this {
    const type = this._vizModel().type();
    const { menu } = this._uiConfig;
    const layout = ContextMenu.typeHelp(type, { menu, customizedMenu: this._customized });

    // A menu still open is hidden before its container and entries are replaced.
    this._menu.hide();
    this._menu.setContainer(this._dom!);
    this._menu.create(this._describe(layout, type, zone));
    this._menu.show({ left: point?.pageX, top: point?.pageY });
    return this;
  }

  /** One of the same name is replaced. */
  addMenuItem(item: MenuItem): void {
    this._items.set(item.name(), item);
  }

  /**
   * Goes down the submenus level by level and leaves out separators. An entry "export" with a
   * submenu entry "pdf" adds exportClick and pdfClick to the two fixed names.
   */
  getEventNames(): string[] {
    const names: string[] = [];
    let level: readonly LayoutEntry[] = this._customized;
    while (level.length > 0) {
      names.push(...level.map(nameOf).filter((name) => name !== SEPARATOR));
      level = level.flatMap((entry) => (typeof entry === 'string' ? [] : entry.submenu));
    }
    return [
      ContextMenuEvent.CONTEXT_MENU_CHANGED,
      ContextMenuEvent.REQUEST_LEGEND_COLOR,
      ...names.map(clickEventOf),
    ];
  }

  save(): { isMNDVisible: boolean } {
    return { isMNDVisible: this._vizModel().isMNDVisible() };
  }

  load(saved?: { isMNDVisible?: boolean }): void {
    // Compares with undefined, so that a saved false is applied too.
    if (saved?.isMNDVisible !== undefined) {
      this._vizModel().isMNDVisible(saved.isMNDVisible);
    }
  }

  override destroy(): void {
    this._menu.destroy();
    super.destroy();
  }

  private _customize(entries: unknown): LayoutEntry[] {
    return (Array.isArray(entries) ? (entries as CustomizedItem[]) : []).map((entry) => {
      const { name, text, isVisible, click, submenu } = entry;
      if (name === SEPARATOR) {
        return SEPARATOR;
      }
      const item = new MenuItem(name, text, null, isVisible);
      item.clickHandler((type, zone) => {
        // This arrow function ignores the this that _run calls it with, so the scope is read from
        // the item and passed on here.
        click?.call(item.scope(), type, zone);
        this._dispatchEvent(new ContextMenuEvent(clickEventOf(name)));
      });
      this.addMenuItem(item);
      return Array.isArray(submenu) ? { name, submenu: this._customize(submenu) } : name;
    });
  }

  private _describe(layout: readonly LayoutEntry[], type: Type, zone: Zone): MenuItemDescriptor[] {
    // A name without an item in the map drops out silently. That holds for "comment" and
    // "charteditor" until addMenuItem has brought an item for them.
    const offered = layout.filter((entry) => {
      const item = this._items.get(nameOf(entry));
      return (
        entry === SEPARATOR ||
        (!!item && item.isVisible(type, zone) && item.supportPropertyZone(type, zone))
      );
    });
    return withoutIdleSeparators(offered).map((entry) => {
      if (entry === SEPARATOR) {
        return { menuItemType: 'separator' };
      }
      const item = this._items.get(nameOf(entry))!;
      const icon = item.icon(type, zone);
      const folder = this._uiConfig.contextMenuAssetFolderPath || '../src/common/assets';
      return {
        menuItemType: item.isCheckable() ? 'checked' : false,
        name: item.name(),
        text: item.text(),
        tooltip: item.tooltip(),
        ...(icon && { icon: `${folder}/${icon}` }),
        checked: (item as { isChecked?(type: Type): boolean | null }).isChecked?.(type),
        // Type and zone stay those of the moment the menu was opened.
        click: () => this._run(item, type, zone),
        ...(typeof entry === 'object' && { submenu: this._describe(entry.submenu, type, zone) }),
      };
    });
  }

  private _run(item: MenuItem, type: Type, zone: Zone): void {
    item.clickHandler()?.call(item.scope(), type, zone);
    const name = item.name();
    // Looks at own keys alone, so that a host entry named "constructor" finds no state. The state
    // is read after the handler has run, and the event carries it under the entry's name, as in {
    // legend: false }.
    if (Object.hasOwn(STATES, name)) {
      const state = { [name]: STATES[name](item, type) };
      const { CONTEXT_MENU_CHANGED } = ContextMenuEvent;
      this._dispatchEvent(new ContextMenuEvent(CONTEXT_MENU_CHANGED, this, state));
    }
  }
}
export default ContextMenu;

function clickEventOf(name: string): string {
  return `${name}Click`;
}

/** None begins or ends the menu, and none follows another. */
function withoutIdleSeparators(entries: readonly LayoutEntry[]): LayoutEntry[] {
  // Compares with the unfiltered neighbour, which cuts a run of separators to its first. [blank,
  // a, blank, blank, b, blank] becomes [a, blank, b, blank], so at most one is left at the end for
  // the next step to cut.
  const kept = entries.filter((entry, index) => {
    const previous = entries[index - 1];
    return entry !== SEPARATOR || (previous !== undefined && previous !== SEPARATOR);
  });
  return kept.at(-1) === SEPARATOR ? kept.slice(0, -1) : kept;
}
