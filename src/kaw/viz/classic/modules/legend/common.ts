import type { Box, Size } from '../../../../ui/dom/Geometry.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import pointerInUse from '../../../framework/common/util/pointerInUse.ts';
import type MultiAxesDataAdapter from '../../data/MultiAxesDataAdapter.ts';
import createDispatcher from '../../svg/createDispatcher.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import type { RangeColorScale } from '../../util/MeasureBasedColoring.ts';
import TextUtils from '../../util/TextUtils.ts';
import type { PreferredSize } from '../layout/types.ts';
import Supplement from '../Supplement.ts';
import BoundUtil from '../util/BoundUtil.ts';
import propertyZone, { type PropertyZone } from '../util/propertyZone.ts';
import ColorLegendArea from './colorLegendArea.ts';
import constants from './constants.ts';
import LegendArea from './LegendArea.ts';
import legendLabels from './legendLabels.ts';
import MbcLegendArea from './mbcLegendArea.ts';
import readBubbleColors from './readBubbleColors.ts';
import readColors from './readColors.ts';
import readRanges from './readRanges.ts';
import SizeLegendArea from './sizeLegendArea.ts';

export interface LegendProperties {
  visible?: boolean;
  title?: { visible?: boolean; text?: string | null };
  isHierarchical?: boolean;
  isScrollable?: boolean;
  isShapedByItem?: boolean;
  position?: PositionName;
  formatString?: string | null;
  type?: string;
  alignment?: string;
  drawingEffect?: string;
}
type PositionName = 'top' | 'bottom' | 'left' | 'right';

/** What a plot tells of the sizes of its bubbles. */
export interface SizeLegendInfo {
  /** From a value to the width of its bubble. */
  scale: (value: number) => number;
  /** The values to show, the largest first. */
  data: readonly number[];
  title?: unknown;
}

/** What a plot tells of the colours that stand for ranges of a measure. */
export interface RangeLegendInfo {
  colorScale?: RangeColorScale | null;
  title?: unknown;
}

const { NO_PLACE } = constants;
const TYPES = { BUBBLES: 'BubbleColorLegend', SIZES: 'SizeColorLegend' };
const AREAS = new Map<
  string,
  new (
    ...given: ConstructorParameters<typeof LegendArea>
  ) => LegendArea
>([
  [TYPES.SIZES, SizeLegendArea],
  ['MeasureBasedColoringLegend', MbcLegendArea],
]);
/** Between the title and the items, in lines of the title. */
const TITLE_MARGIN = 0.5;
const TITLE = 'v-title';
const AREA = 'v-legend-area';
/** Sums of sizes are a little off, which must not cost the last item its place. */
const TOLERANCE = 0.001;

/**
 * Explains the colours and shapes of a chart, or the sizes of its bubbles. The plot hands it those
 * through the wiring of the chart type; the texts come from the legend's own data.
 */
export class CommonLegend extends Supplement<LegendProperties> {
  private readonly _events = createDispatcher('highlightedByLegend');
  private _area: LegendArea = this._createArea();
  _data: MultiAxesDataAdapter | null = null;
  _colors: readonly string[] = [];
  _shapes: readonly string[] = [];
  _sizes: SizeLegendInfo | null = null;
  _ranges: RangeLegendInfo | null = null;
  /** What the container has for the legend at most. */
  private _room: Size = { width: 400, height: 200 };
  private _dataTitle = '';
  private _itemCount = 0;
  /** Something has come that is not read yet. */
  private _isNew = true;

  /** Raised with the label of an item that the user has chosen. */
  dispatch(): CommonLegend['_events'] {
    return this._events;
  }

  // Accessors, which read without an argument

  override properties(): LegendProperties;
  override properties(values: LegendProperties | null): this;
  override properties(values?: LegendProperties | null): LegendProperties | this {
    if (values === undefined) {
      return this._properties;
    }
    const before = { ...this._properties };
    super.properties(values);
    const { type, isHierarchical, ...options } = this._properties;

    if (type !== before.type) {
      this._area.destroy();
      this._area = this._createArea();
    }
    this._isNew ||= type !== before.type || options.formatString !== before.formatString;
    this._area.properties({
      isHierarchy: isHierarchical,
      isScrollable: options.isScrollable,
      isShapedByItem: options.isShapedByItem,
      position: options.position,
      formatString: options.formatString,
      drawingEffect: options.drawingEffect,
    });
    return this;
  }

  data(adapter?: MultiAxesDataAdapter | null): unknown {
    return adapter === undefined ? this._data : this._take('_data', adapter);
  }

  /** In the order of the items. */
  colorPalette(colors?: readonly string[]): unknown {
    return colors === undefined ? this._colors : this._set('_colors', colors);
  }

  shapePalette(shapes?: readonly string[]): unknown {
    return shapes === undefined ? this._shapes : this._set('_shapes', shapes);
  }

  sizeLegendInfo(info?: SizeLegendInfo): unknown {
    return info === undefined ? this._sizes?.scale : this._take('_sizes', info);
  }

  mbcLegendInfo(info?: RangeLegendInfo): unknown {
    return info === undefined ? this._ranges?.colorScale : this._take('_ranges', info);
  }

  // Drawing

  /** How much there is at most, before the preferred size is asked for. */
  room(size: Size): void {
    this._room = size;
  }

  getPreferredSize(): PreferredSize {
    if (!this._isVisible()) {
      return NO_PLACE;
    }
    const title = this._titleSize();
    const area = this._area
      .width(this._room.width)
      .height(this._room.height - title.height)
      .getPreferredSize();

    if (!area || area.width === 0 || area.height === 0) {
      return NO_PLACE;
    }
    return {
      minWidth: area.minWidth,
      maxWidth: Math.max(area.width, Math.min(title.width, this._room.width)),
      minHeight: area.minHeight + title.height,
      maxHeight: area.height + title.height,
    };
  }

  override render(selection: NodeSelection): void {
    const isShown = this._isVisible() && this._width > 0 && this._height > 0;
    const title = isShown ? this._titleSize() : NO_TITLE;

    this.parent(selection);
    BoundUtil.drawBound(selection, this._width, this._height, null, true);
    this._drawTitle(selection, title);
    if (!isShown) {
      this._area.destroy();
      return;
    }

    const wrap = selection
      .selectAll(`:scope > .${AREA}`)
      .join('g', [null], { class: AREA })
      .attr('transform', `translate(0,${title.height})`);
    if (this._area instanceof ColorLegendArea) {
      this._area.colors(this._colors).shapes(this._shapes);
    }
    this._area
      .width(this._width)
      .height(this._height - title.height + TOLERANCE)
      .render(wrap);
    this._listen(wrap);
  }

  // The look of items, for the chart's interaction

  highlightLegendItem(node: Element): void {
    this._area.highlight(node);
  }

  unhighlightLegendItem(): void {
    this._area.hideIndicator();
  }

  /** Where the legend and its title are on the screen. */
  getPropertyZone(): PropertyZone[] {
    const name = this._properties.type === TYPES.SIZES ? 'sizeLegend' : 'legend';
    const root = this.parent();
    const title = propertyZone(`${name} title`, root?.select(`.${TITLE}`));
    const top = title[0]?.bound[0][2][1];
    const trim = (box: Box): Box =>
      top === undefined ? box : { ...box, y: top + 1, height: box.y + box.height - top - 1 };

    return [...title, ...propertyZone(name, root?.select('.v-bound'), trim)];
  }

  override destroy(): void {
    this._area.destroy();
    this._data = this._sizes = this._ranges = null;
    super.destroy();
  }

  private _createArea(): LegendArea {
    const Area = AREAS.get(this._properties.type ?? '') ?? ColorLegendArea;
    return new Area(this._styleManager, this._context.effectManager);
  }

  private _isVisible(): boolean {
    if (this._properties.visible && this._isNew) {
      this._isNew = false;
      this._read();
    }
    return Boolean(this._properties.visible) && this._itemCount > 0;
  }

  /** Hands the area what it shows. */
  private _read(): void {
    const area = this._area;

    if (area instanceof SizeLegendArea) {
      const { scale = null, data = [], title } = this._sizes ?? {};
      area.scale(scale).data(data);
      this._note(title, data.length);
    } else if (area instanceof MbcLegendArea) {
      const { colorScale, title } = this._ranges ?? {};
      const { labels, colors } = colorScale
        ? readRanges(colorScale, this._properties.formatString)
        : { labels: [], colors: [] };
      area.data(labels).colors(colors);
      this._note(title, labels.length);
    } else if (area instanceof ColorLegendArea) {
      const [colors, shapes] = [0, 1].map(
        (index) => this._data?.getAnalysisAxisDataByIdx(index)?.values ?? [],
      );
      const read = this._properties.type === TYPES.BUBBLES ? readBubbleColors : readColors;
      const { title, labels, shapeCount } = read(colors, shapes);
      area.data(labels, shapeCount);
      this._note(title, labels.length);
    }
  }

  private _note(title: unknown, itemCount: number): void {
    this._dataTitle = title === undefined ? '' : legendLabels.textOf(title);
    this._itemCount = itemCount;
  }

  // Title

  private _titleText(): string {
    const { visible, text } = this._properties.title ?? {};
    return visible ? (text ?? this._dataTitle) : '';
  }

  /** With the gap below it. */
  private _titleSize(): Size {
    const text = this._titleText();
    if (!text) {
      return NO_TITLE;
    }
    const { width, height } = TextUtils.measure(text, this._titleStyle().toString());
    return { width, height: height * (1 + TITLE_MARGIN) };
  }

  private _titleStyle() {
    return this._styleManager!.query(TITLE)!;
  }

  private _drawTitle(selection: NodeSelection, { height }: Size): void {
    const text = this._titleText();

    selection
      .selectAll(`:scope > .${TITLE}`)
      .join('text', height > 0 ? [text] : [], { class: `viz-legend-title ${TITLE}` })
      .call((label) => this._titleStyle().toAttrs(label))
      .each((_text, _index, _group, node) => {
        const style = this._titleStyle().toString();
        TextUtils.ellipsis(text, node, this._width, style);
        node.setAttribute('y', String(-TextUtils.measure(text, style).y));
      });
  }

  // Input

  private _listen(wrap: NodeSelection): void {
    const onItem = (type: string, work: (item: Element) => void) =>
      wrap.on(`${type}.legend`, ({ target }) => {
        const item = (target as Element).closest(`.${LegendArea.ITEM}`);
        // browsers make a mouse of a finger, but never take it away
        if (item && (type === 'click' || !pointerInUse.isFinger())) {
          work(item);
        }
      });

    onItem('mouseover', (item) => this._area.highlight(item));
    onItem('mousedown', (item) => this._area.selected(item));
    onItem('mouseup', (item) => this._area.highlight(item));
    onItem('mouseout', () => this._area.hideIndicator());
    onItem('click', (item) => this._events.highlightedByLegend(DataGraphics.getContext(item)));
  }

  /** Something that is to be read before the legend is next asked for its size. */
  private _take<Name extends keyof this>(name: Name, value: this[Name]): this {
    this._isNew = true;
    return this._set(name, value);
  }

  private _set<Name extends keyof this>(name: Name, value: this[Name]): this {
    this[name] = value;
    return this;
  }
}

const NO_TITLE = { width: 0, height: 0 };

export default CommonLegend;
