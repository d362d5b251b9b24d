import Menu from '../../contextmenu/views/Menu.ts';

export interface TitleMenuItem {
  text: string;
  name: string;
  clickHandler(): void;
  /** Without one the item can always be used. */
  enableValidator?(): boolean;
  scope: unknown;
}

/** The small menu below the title of a chart. */
export class TitleMenu {
  private readonly _items: readonly TitleMenuItem[];
  private readonly _menu: Menu;

  constructor(container: HTMLElement, items: readonly TitleMenuItem[]) {
    this._items = items;
    this._menu = new Menu([], null, container);
  }

  show({ position: { pageX, pageY } }: { position: { pageX: number; pageY: number } }): void {
    this._menu.hide();
    this._menu.create(
      this._items.map(({ text, name, clickHandler, enableValidator, scope }) => ({
        text,
        name,
        disabled: enableValidator?.call(scope) === false,
        click: () => clickHandler.call(scope),
      })),
    );
    this._menu.show({ left: pageX, top: pageY });
  }

  isShown(): boolean {
    return this._menu.isShown();
  }

  destroy(): void {
    this._menu.destroy();
  }
}
export default TitleMenu;
