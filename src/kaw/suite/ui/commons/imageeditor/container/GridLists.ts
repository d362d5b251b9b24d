/** The lists of sizes, ratios, flips and filters that the panels show as grids of pictures. */
import { CustomListItem } from '../../../../../m/CustomListItem.ts';
import { FlexBox } from '../../../../../m/FlexBox.ts';
import { FlexItemData } from '../../../../../m/FlexItemData.ts';
import { Label } from '../../../../../m/Label.ts';
import type { ListItemBase } from '../../../../../m/ListItemBase.ts';
import type { Control } from '../../../../../ui/core/Control.ts';
import { HTML } from '../../../../../ui/core/HTML.ts';
import { Icon } from '../../../../../ui/core/Icon.ts';
import type { Context } from '../../../../../ui/model/Context.ts';
import type { ImageEditorContainer } from '../ImageEditorContainer.ts';
import drawings from './drawings.ts';
import { GridList } from './GridList.ts';

type ItemFactory = (id: string, context: Context) => ListItemBase;

const CLASS = 'kawSuiteUiCommonsImageEditorContainerGrid';

export class GridLists {
  readonly _container: ImageEditorContainer;
  /**
   * Keyed by the model path of the entries, which is also how select finds a list again.
   */
  readonly _lists = new Map<string, GridList>();

  constructor(container: ImageEditorContainer) {
    this._container = container;
  }

  destroy(): void {
    for (const list of this._lists.values()) {
      list.destroy();
    }
  }

  /** The list of the entries at the path. It is made once. */
  get(path: string, factory: ItemFactory, onPress: (item: ListItemBase) => void): GridList {
    // A later call with the same path gets the existing list, and its factory and onPress are then
    // ignored.
    const list =
      this._lists.get(path) ??
      new GridList({
        width: 'auto',
        mode: 'SingleSelectMaster',
        items: { path, factory },
        itemPress: (event) => {
          // Old value states are cleared before the handler runs, so a state that the handler sets
          // is not wiped out.
          this._container._resetValueStates();
          onPress(event.getParameter('listItem')!);
        },
      })
        .addStyleClass(`${CLASS}List`)
        .setModel(this._container._model);
    this._lists.set(path, list);
    return list;
  }

  /** Shows which entry is in force; without an index, none. */
  select(path: string, index?: number): ListItemBase | undefined {
    // The index counts from 0 in the order of the entries. A path whose list is not made yet, or
    // an index past the end, such as 9 in a list of 4, selects nothing and returns undefined; an
    // existing list still loses its earlier selection.
    const list = this._lists.get(path);
    const item = index === undefined ? undefined : list?.getItems()[index];
    list?.removeSelections(true);
    if (item) {
      list!.setSelectedItem(item);
    }
    return item;
  }

  /**
   * The three factories are arrow functions in fields, so they keep their this when they are
   * passed on or destructured, as OptionsPanel does.
   */
  readonly createRectangleItem = (id: string, context: Context) =>
    this._createSizeItem(id, context, drawings.rectangle);

  readonly createEllipseItem = (id: string, context: Context) =>
    this._createSizeItem(id, context, drawings.ellipse);

  /**
   * The drawing is made once from the filter's type, under the container's id; it is not bound and
   * doesn't follow later changes of the entry.
   */
  readonly createFilterItem = (id: string, context: Context) =>
    createItem(
      id,
      new HTML({ content: drawings.preview(this._container.getId(), context.getProperty('type')) }),
    );

  /** An icon, if the entry has one, else its size as a shape. The shape follows the size. */
  _createSizeItem(
    id: string,
    context: Context,
    draw: (width: number, height: number) => string,
  ): ListItemBase {
    // Whether there is an icon is decided once, when the item is made. The shape is bound to both
    // sides instead, so draw runs again whenever the width or height of the entry changes.
    return createItem(
      id,
      context.getProperty('icon')
        ? new FlexBox({
            renderType: 'Bare',
            alignItems: 'Center',
            justifyContent: 'Center',
            items: new Icon({ src: '{icon}', useIconTooltip: false }),
          }).addStyleClass(`${CLASS}ItemIcon`)
        : new HTML({
            content: { parts: [{ path: 'width' }, { path: 'height' }], formatter: draw },
          }),
    );
  }
}

function createItem(id: string, content: Control): ListItemBase {
  // The text is a relative binding that resolves against the item's own entry. With no growing or
  // shrinking the label keeps its natural size, and the picture has to adapt to the room left.
  const label = new Label({
    text: '{text}',
    wrapping: false,
    textAlign: 'Center',
    layoutData: new FlexItemData({ growFactor: 0, shrinkFactor: 0, baseSize: 'auto' }),
  }).addStyleClass(`${CLASS}ItemLabel`);
  // The id has to be the one the list binding handed to the factory, so it is passed through to
  // the item and not to its content.
  return new CustomListItem(id, { type: 'Active', content: [content, label] }).addStyleClass(
    `${CLASS}Item`,
  );
}

export default GridLists;
