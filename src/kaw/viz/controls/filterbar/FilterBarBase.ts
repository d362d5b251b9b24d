import interactions from '../../../ui/dom/interactions.ts';
import PageGeometry from '../../../ui/dom/PageGeometry.ts';
import CSSConst from '../common/constants/CSSConst.ts';
import type AnalysisObject from '../common/feeds/AnalysisObject.ts';
import AnalyticalType from '../common/feeds/AnalyticalType.ts';
import DragManager, { type DragInfo } from '../common/managers/DragManager.ts';
import LangManager from '../common/managers/LangManager.ts';
import type { UIConfig } from '../common/records.ts';
import createPart from '../common/utils/createPart.ts';
import pressable from '../common/utils/pressable.ts';
import VizControlBase from '../common/VizControlBase.ts';
import DropAction from '../common/views/drag/DropAction.ts';
import FeedList from '../common/views/feed/FeedList.ts';
import FeedListEvent from '../common/views/feed/FeedListEvent.ts';

type Wrapped = JQuery<HTMLElement>;

export interface FilterBarLayout {
  /** What the classes begin with. */
  prefix: string;
  /** The text beside the button that adds filters. Without one there is neither. */
  description: string | undefined;
  visualLines: number;
  hasClearIcon?: boolean;
  takesDrops: boolean;
}

const { COMMON_PREFIX } = CSSConst;
const LINE_HEIGHT = 34;
const ITEM_WIDTH = 180;
/** Items that do not fit are narrowed by this, twice at the most. */
const NARROWING = 0.75;

/**
 * A strip of filters above a chart. Dimensions are picked from a list or dropped onto it. It narrows its
 * items to fit them into one line, and tells how high it has to be for more.
 */
export abstract class FilterBarBase extends VizControlBase {
  readonly _items$: Wrapped;
  private readonly _layout$: Wrapped;
  private readonly _header: Wrapped[] = [];
  private readonly _layout: FilterBarLayout;
  private _pickerObjects: AnalysisObject[] | undefined;
  private _list: FeedList | undefined;

  constructor(
    element: HTMLElement | Wrapped,
    uiConfig: UIConfig,
    layoutOf: (config: UIConfig) => FilterBarLayout,
  ) {
    super(element, uiConfig);
    const layout = layoutOf(uiConfig);
    const { prefix, description, visualLines, hasClearIcon, takesDrops } = layout;

    this._layout = layout;
    this._dom$.addClass(`${prefix}bar`);
    if (description !== undefined) {
      const plus$ = pressable(
        createPart(`${COMMON_PREFIX}tab-icon ${prefix}header-plus`),
        LangManager.get('VIZ_FILTERBAR_ADD'),
      );
      plus$.on('click', () => this._plusClickHandler(plus$));
      this._header = [plus$, createPart(`${prefix}description`, 'span').text(description)];
      this._dom$.append(...this._header);
    }
    this._items$ = createPart(`${prefix}filterItems-container`);
    this._layout$ = createPart(
      `${prefix}layout ${COMMON_PREFIX}scrollable ${COMMON_PREFIX}scrollable-y`,
    )
      .css({ 'max-height': visualLines * LINE_HEIGHT, right: hasClearIcon ? 24 : 0 })
      .append(this._items$)
      .appendTo(this._dom$);
    this._showEmptyState();
    if (takesDrops) {
      this._takeDrops();
    }
  }

  override destroy(): void {
    this._list?.close();
    super.destroy();
  }

  // what the two kinds of bars differ in

  /** Whether the dragged object can become another filter. */
  abstract _isDroppable(object: AnalysisObject): boolean;
  abstract _addFilterItem(object: AnalysisObject): void;
  /** What the list of further dimensions leaves out. */
  abstract _fedItems(): readonly { id(): string }[];
  abstract _tellHeight(height: number): void;
  /** Those that can be narrowed. */
  abstract _narrowItems(): Wrapped;

  /** The dimensions that the plus button offers. */
  analysisObjectsForPicker(): AnalysisObject[] | undefined;
  analysisObjectsForPicker(objects: AnalysisObject[]): void;
  analysisObjectsForPicker(...given: [] | [AnalysisObject[]]) {
    if (given.length === 0) {
      return this._pickerObjects;
    }
    [this._pickerObjects] = given;
    return undefined;
  }

  /** Fits the items into the present width. */
  validateSize(): void {
    this._updateFilterItemsWidth();
  }

  override _validateSize(): void {
    this._updateFilterItemsWidth();
  }

  _plusClickHandler(plus$: Wrapped): void {
    const element = document.createElement('div');
    const { DIMENSION } = AnalyticalType;
    this._list = new FeedList(element, this._pickerObjects, DIMENSION, this._fedItems());
    this._list.addEventListener(FeedListEvent.ITEM_SELECTED, ({ data }) => {
      // a level of a hierarchy can be offered again, since the list knows only whole objects
      if (data.selectedItem && this._getDroppableAnalysisObject(data.selectedItem)) {
        this._addFilterItem(data.selectedItem);
      }
    });
    const { x, y } = PageGeometry.placeOf(plus$[0]);
    this._list.open({ x, y, shelfWidth: plus$.width() ?? 0 });
  }

  _getDroppableAnalysisObject(object: AnalysisObject | undefined): AnalysisObject | undefined {
    const isDimension =
      !!object &&
      AnalyticalType.compatible(AnalyticalType.DIMENSION, object.type()) &&
      object.type() !== AnalyticalType.MND;
    return isDimension && this._isDroppable(object) ? object : undefined;
  }

  _showEmptyState(): void {
    this._showLayout(this._header.length === 0);
  }

  /** The items take the place of the description. */
  _showLayout(isShown: boolean): void {
    this._layout$.toggle(isShown).css('left', this._header.length > 0 ? '' : 0);
    this._header[1]?.toggle(!isShown);
  }

  _updateFilterItemsWidth(): void {
    const narrow$ = this._narrowItems();
    const isOverflowing = () => this._isOverflowing();
    narrow$.css('width', '');
    for (let step = 1; step <= 2 && isOverflowing(); step++) {
      narrow$.outerWidth(ITEM_WIDTH * NARROWING ** step);
    }
    if (!isOverflowing()) {
      this._tellHeight(LINE_HEIGHT);
      return;
    }
    const height = this._avaliableHeightForHeader();
    const needed = this._items$.outerHeight() ?? 0;
    this._tellHeight(height);
    if (height < needed) {
      this._layout$.scrollTop(needed);
    }
  }

  /** As many lines as the items need, and the bar may have. */
  _avaliableHeightForHeader(): number {
    const lines = this._layout.visualLines;
    const height = this._items$.outerHeight() ?? 0;
    let extra = lines - 1;
    for (let count = 2; count <= lines; count++) {
      if ((LINE_HEIGHT - 2) * count <= height && height <= LINE_HEIGHT * count) {
        extra = count - 1;
        break;
      }
    }
    return extra * (LINE_HEIGHT - 2) + LINE_HEIGHT + 2;
  }

  private _isOverflowing(): boolean {
    const widths = this._items$.children<HTMLElement>().toArray();
    const needed = widths.reduce(
      (sum, item) => sum + (interactions(item).outerWidth(true) ?? 0),
      0,
    );
    return needed > (this._items$.width() ?? 0);
  }

  private _takeDrops(): void {
    const tokenOf = ({ helper }: DragInfo) => DragManager.instance().getAnalysisToken(helper);
    const judge = (info: DragInfo) => {
      const token = tokenOf(info);
      const object = this._getDroppableAnalysisObject(token?.analysisObject);
      token?.currentAction(object ? DropAction.ACCEPT_AS_COPY : DropAction.DENY);
      return { token, object };
    };
    interactions(this._dom$[0]).droppable({
      tolerance: 'pointer',
      accept: `.${DragManager.DRAGGABLE_CLASS_ANALYSIS}`,
      over: (_event, info) => void judge(info),
      out: (_event, info) => void tokenOf(info)?.playDefaultAction(),
      drop: (_event, info) => {
        const { token, object } = judge(info);
        token?.dropTarget(this._dom$[0]);
        if (object) {
          this._addFilterItem(object);
        }
      },
    });
  }
}
export default FilterBarBase;
