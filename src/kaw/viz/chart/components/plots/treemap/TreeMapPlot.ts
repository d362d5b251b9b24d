/*
 * Draws a tree as nested rectangles in SVG. _applyChanges sets the size and _preRender then reads
 * the properties and has DataHandler lay out the items, so both must have run before
 * _drawDatapoints, which only paints what they stored. The drawing walks the items depth first,
 * giving a group a shaded strip and its name, and a leaf a data point, a shape and a name.
 * Positions stay relative to the whole plot at every level.
 */
import type { SeriesItem, TreeNodes } from '../../../../framework/chartmodel/types.ts';
import Selection from '../../../../framework/common/svg/Selection.ts';
import ColorUtils from '../../../../framework/common/util/ColorUtils.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import type Runtime from '../../../../framework/core/Runtime.ts';
import QuantizeScaleUtil from '../../../scales/QuantizeScaleUtil.ts';
import AxisText from '../../axis/renderer/AxisText.ts';
import type { Box } from '../../contracts.ts';
import type DataLabels from '../../datalabels/DataLabels.ts';
import TreeMapDataLabels from '../../datalabels/TreeMapDataLabels.ts';
import type { PlotOptions } from '../../plotareas/Plot.ts';
import BarRenderer from '../../renderers/BarRenderer.ts';
import LabelRenderer, {
  type ItemNameRequest,
} from '../../renderers/TreeMapDimensionLabelRenderer.ts';
import type { NameSettings } from '../../util/CellNames.ts';
import DataPointMarks from '../../util/DataPointMarks.ts';
import TextUtils from '../../util/TextUtils.ts';
import BasePlot from '../BasePlot.ts';
import DataPointInfo from '../model/DataPointInfo.ts';
import type { DataPointRenderer, PointNode } from '../types.ts';
import DataHandler, { type TreeItem } from './DataHandler.ts';

const { DATAPOINT_GROUP } = Constants.CSS.CLASS;
const { ITEM, LABEL_AREA, FRAME } = Constants.CSS.CLASS.TREE_MAP;
/** How far the groups stand out from the ground, from the level above the leaves upwards. */
const SHADES = [6, 28, 64, 103, 142].map((steps) => steps / 255);

/** Nested rectangles: the area of a leaf follows its weight, and its fill its colour value. */
export class TreeMapPlot extends BasePlot {
  override _dataPointRenderer: DataPointRenderer = BarRenderer;
  /**
   * Replaced as a whole by each _preRender; the drawing and the "treeRect" status both read it.
   */
  private _rects: TreeItem[] = [];
  private _names: NameSettings<ItemNameRequest> = {};
  /** What the requests for the names of one drawing have in common. */
  private _shared!: Omit<ItemNameRequest, 'data' | 'background' | 'isLeafItem'>;
  /**
   * Runs on through the recursion of _drawTreeMapItems, so leaves of different groups never share
   * an index within a drawing.
   */
  private _leafCount = 0;
  /** Of all leaves, where no measure colours them. */
  private _plainColor: string | null = null;

  constructor(runtime: Runtime, options?: PlotOptions) {
    super(runtime, options);
    this._dataPointClasses.push(ITEM);
    runtime.statusManager().add('treeRect', {
      serializable: false,
      // Copied at each call, so a reader gets the latest layout and cannot move the plot's own
      // rectangles. The rawdata objects are still shared.
      get: () => this._rects.map(copyOf),
    });
  }

  override destroy(): void {
    super.destroy();
    this._names.destroy?.();
    this._names = {};
    this._rects = [];
  }

  override _getDataLabels(name: string, runtime: Runtime): DataLabels {
    return new TreeMapDataLabels(runtime, { name });
  }

  override _applyChanges(): void {
    // A negative size becomes 0, for which the layout answers empty boxes and the drawing skips
    // them.
    this._size = { width: Math.max(this.width(), 0), height: Math.max(this.height(), 0) };
  }

  override _getColor(raw: SeriesItem): string | null {
    // Only null or undefined gives way to the plain colour; an empty string from the base class
    // would stay.
    return super._getColor(raw) ?? this._plainColor;
  }

  override _preRender(): void {
    const properties = this._properties;
    const environment = this._runtime.envManager();
    // The layout insets a rectangle by half of this on each side, so two neighbours normally stand
    // 1 pixel apart.
    const borderWidth = properties.get('border.visible') ? 1 : 0;

    this._plainColor = QuantizeScaleUtil.getMiddleColor(
      QuantizeScaleUtil.readSettings(this._runtime.scaleManager(), 'color'),
    );
    this._names = properties.get('dimensionLabel');
    const { style: styles = {}, visible } = this._names;

    this._shared = {
      styles,
      borderWidth,
      labelPosition: properties.get('labelPosition'),
      dataLabelVisible: properties.get('dataLabel.visible'),
      dataLabelColor: properties.get('dataLabel.style.color'),
      colorRange: properties.get('dataLabel.style.colorRange'),
      textAnchor: environment.textAnchor(),
      ellipsisOptions: { reverseDots: environment.reverseDots() },
    };
    // Without data the layout gets an empty tree and answers no items. A label height of 0 tells
    // it to show no names and to reserve no band for them above the members.
    this._rects = DataHandler(this._data?.rawData.dataModel.series<TreeNodes>() ?? {}, this._size, {
      borderWidth,
      labelHeight: visible ? AxisText.measure('M', styles).height : 0,
    });
  }

  override _drawDatapoints(parent: Selection): void {
    const group = Selection.create('g', { class: `${DATAPOINT_GROUP} v-treemap` });

    // Without this reset a second drawing would go on counting from the last index of the first.
    this._leafCount = 0;
    this._drawTreeMapItems(group, this._rects);
    parent.node.appendChild(group.node);
    // Appended after the items so that it lies over them. The data labels follow last, when
    // nameBottom is already stored for the named leaves.
    appendOutline(parent);
    this._drawDataLabels(parent, group.node);
  }

  /** The leaves are drawn all at once, so a scroll has nothing to add. */
  override _showDataPoints(): PointNode[] {
    return [];
  }

  override _getMarkBox(position: Box): Box {
    return position;
  }

  /** A group comes before its members, which lie over it. */
  private _drawTreeMapItems(group: Selection, items: readonly TreeItem[]): void {
    // An item of no size is left out with its whole subtree, and such a leaf uses up no index:
    // indexes count drawn leaves, not entries of the data.
    for (const item of items.filter(({ width, height }) => width > 0 && height > 0)) {
      if (item.children.length > 0) {
        this._drawGroup(group, item);
        // Members go into the same flat group, not into the node of their parent. That node is
        // translated, and their positions, which already count from the plot's corner, would be
        // shifted twice.
        this._drawTreeMapItems(group, item.children);
      } else {
        this._drawLeaf(group, item);
      }
    }
  }

  private _drawGroup(parent: Selection, item: TreeItem): void {
    const { left, top, width, height, level, levelNum, rawdata } = item;
    const { round } = NumberUtils;
    // With 3 levels, a group at level 1 takes index 0 and one at level 0 takes index 1. In a tree
    // of 7 levels the topmost group would need index 5, which does not exist, and falls back to
    // the first shade.
    const fill = this._shadeOf(SHADES[levelNum - level - 2] ?? SHADES[0]);
    const node = parent
      .append('g', { class: ITEM })
      .translate(round(left), round(top))
      .datum(rawdata.dp?.context());
    // The strip ends where the highest member begins, less the half border by which members are
    // inset. With top 10, a band of 20 and a border of 1, members start at 30.5 and the strip is
    // 30.5 - 10 - 0.5 = 20 high.
    const membersTop = item.children.reduce((least, own) => Math.min(least, own.top), top + height);

    DataPointMarks.setDataPointId(node.node, rawdata.dp?.id ?? null);
    // the ground shows between the members, as it does between the groups
    node.append('rect', {
      class: LABEL_AREA,
      width: round(width),
      height: Math.max(round(membersTop - top - this._shared.borderWidth / 2), 0),
      fill,
    });
    this._drawName(node.node, item, fill);
  }

  /** The ground, darkened where it is light and lightened where it is dark. */
  private _shadeOf(share: number): string {
    // where the ground shows through, the colour of the texts tells whether it is light or dark
    const textColor = this._properties.get('dataLabel.style.color');
    const beneath = typeof textColor === 'string' ? ColorUtils.getDataLabelColor(textColor) : null;
    const ground = ColorUtils.getMixedColor(this._properties.get('background.color'), beneath);

    return ColorUtils.getMixedColor(ColorUtils.getDataLabelColor(ground), ground, share);
  }

  private _drawLeaf(parent: Selection, item: TreeItem): void {
    const { left: x, top: y, width, height, level, levelNum, rawdata } = item;
    const box = { x, y, width, height };
    // a leaf's colour is a number, where other items have members
    const raw = rawdata as unknown as SeriesItem;
    const config = this._buildWrapperConfig(raw, box, raw.dp?.context());
    const data = { ...this._buildData(config), level, levelNum };
    const index = this._leafCount++;
    const point = new DataPointInfo(0, index, raw, index).setPosition(box).configure(config, data);

    // Has to be set before _drawDataPoint, since the renderer reads it from the configuration.
    config.twoDirection = true;
    const node = parent.node.appendChild(this._drawDataPoint(this._dataPointRenderer, point)!);
    const name = this._drawName(node, item, config.graphic.fill);

    if (name) {
      const below = TextUtils.getTextBaselineOffset(this._shared.styles);
      // The y is that of the baseline, counted from the leaf's own corner because the name sits
      // inside its node. A y of 14 with an offset of 4 gives 18. A leaf without a name gets no
      // nameBottom.
      point.getData()!.nameBottom = Number(name.getAttribute('y')) + below;
    }
  }

  private _drawName(node: Element, data: TreeItem, background: string | null | undefined) {
    const request = { ...this._shared, data, background, isLeafItem: data.children.length === 0 };
    // A custom renderer is asked first and may build on the default one, which it receives. An
    // empty answer falls back to the default, and if that draws nothing either, the caller gets
    // the empty value.
    const name = this._names.renderer?.(request, LabelRenderer) || LabelRenderer.renderer(request);

    return name && node.appendChild(name);
  }
}

/** The four sides with which the behaviours frame a group. */
function appendOutline(parent: Selection): void {
  // Hidden and made of lines without length, so it shows nothing until it is given a place and
  // made visible.
  const outline = parent.append('g', { class: FRAME, visibility: 'hidden' });
  const line = { x1: 0, y1: 0, x2: 0, y2: 0, 'shape-rendering': 'crispEdges', stroke: '#6c6c6c' };

  for (let side = 0; side < 4; side++) {
    outline.append('line', line);
  }
}

function copyOf(item: TreeItem): TreeItem {
  // The spread is shallow, so the val pair and the children need copies of their own.
  return { ...item, val: [...item.val], children: item.children.map(copyOf) };
}

export default TreeMapPlot;
