import Geometry from '../../../ui/dom/Geometry.ts';
import DrawnPoint from '../../chart/components/datalabels/DrawnPoint.ts';
import ColorUtils from '../../framework/common/util/ColorUtils.ts';
import DataGraphics from '../../framework/common/util/DataGraphics.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import InteractionHelper from '../chart/elements/behaviors/InteractionHelper.ts';
import type { SelectionContext } from '../data/types.ts';
import Base from '../elements/common/Base.ts';
import NodeSelection from '../svg/NodeSelection.ts';
import DrawUtil from '../util/DrawUtil.ts';
import TextUtils from '../util/TextUtils.ts';
import type { Module, ModuleContext, ResolvedModuleManifest } from './contract.ts';
import drawLabels from './datalabel/drawLabels.ts';
import labelText from './datalabel/labelText.ts';
import placeLabels, { type PlacedLabel } from './datalabel/placeLabels.ts';
import type { DataLabelSettings, Label, LabelledDatum, Surroundings } from './datalabel/types.ts';

const LABEL = 'v-datalabel';
const SHAPES = '.v-datashapesgroup';
/** Its axes lie among its data points. */
const RADAR_TEXTS = '.v-spiderweb text';
const FONT = ['font-size', 'font-weight', 'font-family'] as const;
const DEFAULT_STYLE = {
  fill: '#333333',
  'font-family': "'Open Sans',Arial,Helvetica,sans-serif",
  'font-size': '12px',
  'font-weight': 'normal',
};

type AxisItem = SVGTextElement & { labelContexts?: SelectionContext[] };

/** Writes the values of a plot's data points on or beside their marks, after each drawing of the plot. */
export class DataLabel extends Base {
  static readonly DEFAULT_STYLE = DEFAULT_STYLE;

  private _settings: DataLabelSettings;
  private _context: ModuleContext | null;
  private _plot: Module | null = null;
  private _groups: Element[] = [];
  /** The group of each label that moves with its mark. */
  private _followers = new Map<Element, LabelledDatum>();

  constructor(manifest: ResolvedModuleManifest, context: ModuleContext) {
    super();
    this._settings = manifest.props() as DataLabelSettings;
    this._context = context;
    this._exposeMoreEvents(['initialized']);
  }

  /** The plot whose data points are labelled. */
  module(plot?: Module): unknown {
    if (plot === undefined) {
      return this._plot;
    }
    this._plot = plot;
    return this;
  }

  /** Overlaps are hidden unless the new values say otherwise; what else they do not have stays. */
  properties(values?: Partial<DataLabelSettings> | null): unknown {
    if (values === undefined) {
      return this._settings;
    }
    ObjectUtils.extendByRepalceArray(true, this._settings, { hideWhenOverlap: true }, values);
    return this;
  }

  /** While the plot is still moving, the labels of its former drawing are out of place. */
  render(): void {
    if (this._plot?.isAtRest?.() === false) {
      this._removeLabels();
    }
  }

  /** Listens to the plot's "initialized". While fingers zoom the plot, labels may overlap. */
  showLabel(event?: { eventSource?: string } | null): void {
    if (!this._plot) {
      return;
    }
    const root = this._plot.parent?.()?.node() as SVGGraphicsElement | null | undefined;

    this._removeLabels();
    if (this._settings.visible && root) {
      this._drawLabels(root, event?.eventSource === 'pinch');
    }
    this._eDispatch?.initialized();
  }

  override destroy(): void {
    this._removeLabels();
    this._plot = null;
    this._context?.destroy?.();
    this._context = null;
    super.destroy();
  }

  private _drawLabels(root: SVGGraphicsElement, mayOverlap: boolean): void {
    const style = this._style();
    const isPercentMode = this._settings.isPercentMode || (this._plot!.isPercentage?.() ?? false);
    const settings = { ...this._settings, isPercentMode };
    const labels = DrawnPoint.allIn(root, root).flatMap((point) => measure(point, style, settings));
    const plot = Geometry.svgBoxOf(
      (!settings.isGeoChart && root.querySelector<SVGGraphicsElement>('.v-bound')) || root,
    );
    const isLying = this._plot!.direction?.isLying ?? settings.orientation === 'horizontal';
    const labelled = this._plot!;
    const shiftOf: Surroundings['shiftOf'] =
      labelled.labelShift &&
      (({ point }, ink) => labelled.labelShift!(DataGraphics.getContext(point.node), ink));
    const texts = DrawnPoint.allIn(root, root, undefined, RADAR_TEXTS).map(({ box }) => box);
    const inOrder = isLying ? namedFirst(labels, root) : labels;
    const place = (isVertical: boolean) => {
      const surroundings: Surroundings = { plot, texts, isLying, isVertical, settings, shiftOf };
      return placeLabels(inOrder, surroundings, mayOverlap);
    };
    // labels run upwards where bars are too narrow for them and more find room that way
    const level = place(false);
    const mayTurn =
      level.length < labels.length &&
      !isLying &&
      !this._settings.isTreeMap &&
      areNarrowBars(labels);
    const upright = mayTurn ? place(true) : [];
    const isVertical = upright.length > level.length;
    const placed = isVertical ? upright : level;
    const look = {
      style,
      isVertical,
      fillOf: (label: PlacedLabel) => this._fillOf(label),
      onDrawn: (group: Element, label: PlacedLabel) => this._follow(group, label),
    };

    for (const shapes of root.querySelectorAll(SHAPES)) {
      // plots within plots have shapes of their own
      const own = placed.filter(({ point }) => point.node.closest(SHAPES) === shapes);
      if (own.length > 0) {
        const holder = settings.isDonut ? shapes.parentElement! : shapes;
        this._groups.push(drawLabels(root, holder, own, look));
      }
    }
  }

  private _style(): typeof DEFAULT_STYLE {
    return { ...DEFAULT_STYLE, ...this._context?.styleManager?.query(LABEL) };
  }

  /** A label on a coloured mark stands out against it, unless somebody has chosen a colour. */
  private _fillOf({ isInside, point }: PlacedLabel): string | null {
    const styles = this._context?.styleManager;
    const isChosen = styles?.query(LABEL)?.fill !== styles?.queryDefault(LABEL)?.fill;
    const fill = DrawUtil.getColorString(point.node);

    const isPlain = fill && !fill.startsWith('url(');
    return isInside && isPlain && !isChosen ? ColorUtils.getDataLabelColor(fill) : null;
  }

  private _follow(group: Element, { point }: PlacedLabel): void {
    const datum = DataGraphics.getContext<LabelledDatum>(point.node);

    if (datum?.decoras) {
      datum.decoras.push(group);
      this._followers.set(group, datum);
    }
  }

  private _removeLabels(): void {
    for (const [group, datum] of this._followers) {
      datum.decoras?.splice(datum.decoras.indexOf(group), 1);
    }
    for (const group of this._groups) {
      group.remove();
    }
    this._followers.clear();
    this._groups = [];
  }
}

/** Nothing for a data point without label. */
function measure(
  point: DrawnPoint,
  style: typeof DEFAULT_STYLE,
  settings: DataLabelSettings,
): Label[] {
  const datum = DataGraphics.getContext<LabelledDatum>(point.node) ?? {};
  const text = labelText(datum, settings);
  const [size, weight, family] = FONT.map((name) => style[name]);
  const isNegative = Number(datum.val) < 0;

  return text
    ? [{ point, isNegative, text, textBox: TextUtils.fastMeasure(text, size, weight, family) }]
    : [];
}

/** Where the axis lacks room for all names, the number of a bar without one is read as that of the next name. */
function namedFirst(labels: readonly Label[], root: SVGElement): Label[] {
  const points = NodeSelection.of(root).selectAll('.v-datapoint');
  const names = root.parentElement?.querySelectorAll<AxisItem>('.v-axis-item') ?? [];
  const contexts = Array.from(names).flatMap(({ labelContexts }) => labelContexts ?? []);
  const named = new Set(InteractionHelper.findSeriesForLabel(contexts, points));
  const isNameless = ({ point: { node } }: Label) => node.tagName === 'rect' && !named.has(node);
  return [...labels].sort((a, b) => Number(isNameless(a)) - Number(isNameless(b)));
}

function areNarrowBars(labels: readonly Label[]): boolean {
  return (
    labels.every(({ point }) => point.node.tagName === 'rect') &&
    labels.some(({ point, textBox }) => textBox.width > point.box.width)
  );
}

export default DataLabel;
