import Constants from '../../framework/common/util/Constants.ts';
import NumberUtils from '../../framework/common/util/NumberUtils.ts';
import type BaseComponent from '../components/BaseComponent.ts';
import type {
  Box,
  Child,
  Children,
  Edge,
  LayoutResult,
  Margins,
  Position,
  PreferredSize,
  RenderOptions,
  Size,
} from '../components/contracts.ts';
import type { OtherSizes } from '../components/util/labelLayers/types.ts';
import type { AxisSize } from './AxisLayout.ts';
import BaseLayout, { type BaseLayoutKeys } from './BaseLayout.ts';
import Edges from './Edges.ts';
import metrics from './metrics.ts';

export interface LayoutInfo {
  preferredSizeTable: Record<string, PreferredSize & Partial<AxisSize>>;
  /** Measures what is at an edge again, for that much room across it. */
  measure(edge: Edge, room: number): void;
}

/** Corrects the sizes found so far, by child name, and the size that they leave. */
export type LayoutStep = (sizes: Record<string, Size>, remaining: Size, info: LayoutInfo) => void;

export type LayoutSequence = (Position | LayoutStep)[];

export interface XYLayoutKeys extends BaseLayoutKeys {
  /** The chart's size inside its paddings. */
  rootWidth: number;
  rootHeight: number;
  /** The chart's paddings: top, left, bottom, right. */
  paddings: number[];
  layoutSequence: LayoutSequence | null;
}

/** What the layout uses where a child at an edge has it. */
export interface Beside extends BaseComponent {
  /** Tells it the sizes of the other children, and the free width to the left of them. */
  setOtherSize?(sizes: OtherSizes): void;
  /** How far its labels hang over its left or upper end and over the other one. */
  getOverhang?(): { start: number; end: number };
}

/**
 * Places axes around a plot. The edges are measured in the layout sequence, each for the length that
 * the earlier ones have left; at the end every axis is as long as the plot.
 */
export class XYLayout extends BaseLayout<XYLayoutKeys> {
  constructor(container?: BaseComponent) {
    super(container);
    this.config.add({ rootWidth: 0, rootHeight: 0, paddings: [0, 0, 0, 0], layoutSequence: null });
  }

  override layout(children: Children, options: RenderOptions = {}): LayoutResult {
    const total = { width: this.config.get('totalWidth'), height: this.config.get('totalHeight') };
    const [top, left, bottom, right] = this.config.get('paddings');
    const margins = options.margins ?? { top, left, bottom, right };
    const sizes = this._measure(children, total, margins, options);
    settleLabels(children, sizes, total);
    const plot = Edges.inset(total, insetsOf(children, sizes, margins));
    const result: LayoutResult = {};

    for (const edge of Edges.ALL) {
      const { thickness, across } = Edges.orientation(edge);
      let inner: Box = plot;

      for (const [name] of childrenAt(children, edge)) {
        const taken = sizes[name]?.[thickness] ?? 0;
        const shift = Edges.isLeading(edge) ? -taken : inner[thickness];
        inner = result[name] = { ...plot, [thickness]: taken, [across]: inner[across] + shift };
      }
    }
    for (const [name] of childrenAt(children, 'center')) {
      result[name] = { ...plot };
    }

    const leftmost = Math.min(...Object.values(result).map(({ x }) => x));
    for (const { module } of children.values()) {
      (module as Beside).setOtherSize?.({ free: { width: margins.left + leftmost }, ...sizes });
    }
    return NumberUtils.preciseObject(result);
  }

  private _measure(
    children: Children,
    total: Size,
    margins: Margins,
    options: RenderOptions,
  ): Record<string, Size> {
    const sizes: Record<string, Size> = {};
    const remaining = { ...total };
    const preferredSizeTable: LayoutInfo['preferredSizeTable'] = {};
    const free = { width: margins.left + total.width * metrics.AXIS.LEANING_SHARE };
    const measure = (edge: Edge, room?: number) => {
      const { thickness, length } = Edges.orientation(edge);

      for (const [name, child] of childrenAt(children, edge)) {
        const module: Beside = child.module;
        remaining[thickness] += sizes[name]?.[thickness] ?? 0;
        module.setOtherSize?.({ free, ...sizes });

        const { preferred, taken } = this._claim(child, edge, total, remaining, options, room);
        preferredSizeTable[name] = preferred;
        sizes[name] = Edges.size(edge, remaining[length], taken);
        remaining[thickness] -= taken;
      }
    };

    for (const step of this.config.get('layoutSequence') ?? Edges.ALL) {
      if (typeof step === 'function') {
        step(sizes, remaining, { preferredSizeTable, measure });
      } else if (step !== 'center') {
        measure(step);
      }
    }
    return sizes;
  }

  /** An axis keeps the thickness of the previous page, unless its labels would have to go for that. */
  private _claim(
    child: Child,
    edge: Edge,
    total: Size,
    remaining: Size,
    options: RenderOptions,
    room?: number,
  ) {
    const { thickness, length } = Edges.orientation(edge);
    const { fixed, limit: usual } = this._limits(child, edge, total, remaining);
    const limit =
      fixed || room === undefined
        ? usual
        : NumberUtils.valueInRange(room, [0, remaining[thickness]]);
    const kept =
      fixed || room !== undefined
        ? 0
        : Math.min(child.option.keptSize?.[thickness] ?? 0, remaining[thickness]);
    const preferredIn = (most: number): LayoutInfo['preferredSizeTable'][string] =>
      most > 0
        ? child.module.getPreferredSize(Edges.size(edge, remaining[length], most), options)
        : {};

    if (kept > 0) {
      const preferred = preferredIn(kept);
      if (preferred.extra?.visibleComponents.includes(Constants.AXIS.BODY_NAME) !== false) {
        return { preferred, taken: kept };
      }
    }
    const preferred = preferredIn(limit);
    const taken = fixed ? limit : Math.min(Math.ceil(preferred[thickness] ?? 0), limit);
    return { preferred, taken };
  }

  /** Unless the settings say otherwise, the plot keeps its share of each direction. */
  private _limits({ option }: Child, edge: Edge, total: Size, remaining: Size) {
    const { thickness, maxThickness } = Edges.orientation(edge);
    const root = this.config.get(thickness === 'width' ? 'rootWidth' : 'rootHeight');
    const fixed = Number.parseFloat(String(option[thickness])) >= 0;
    const setting = fixed ? option[thickness] : option[maxThickness];
    const limit =
      setting === undefined
        ? remaining[thickness] - total[thickness] * (1 - metrics.AXIS.MAX_SHARE)
        : NumberUtils.getSizeValue(setting, root);

    return { fixed, limit: NumberUtils.valueInRange(limit, [0, remaining[thickness]]) };
  }
}

/** An axis that was measured before those beside it may write its labels otherwise on what they leave. */
function settleLabels(children: Children, sizes: Record<string, Size>, total: Size): void {
  for (const edge of Edges.ALL) {
    const { length, start, end } = Edges.orientation(edge);
    const beside = [...childrenAt(children, start), ...childrenAt(children, end)];
    const left = beside.reduce(
      (rest, [name]) => rest - (sizes[name]?.[length] ?? 0),
      total[length],
    );

    for (const [name, { module }] of childrenAt(children, edge)) {
      if ((module as Beside).getOverhang && sizes[name]?.[length] > left && left > 0) {
        module.getPreferredSize({ ...sizes[name], [length]: left });
      }
    }
  }
}

/** The plot's distance from each edge: the axes there, or more where labels would be cut off. */
function insetsOf(children: Children, sizes: Record<string, Size>, margins: Margins): Margins {
  const insets = { top: 0, left: 0, bottom: 0, right: 0 };
  const overhangs = { ...insets };

  for (const edge of Edges.ALL) {
    const { thickness, start, end } = Edges.orientation(edge);

    for (const [name, child] of childrenAt(children, edge)) {
      const module: Beside = child.module;
      const taken = sizes[name]?.[thickness] ?? 0;
      const overhang = taken > 0 ? module.getOverhang?.() : undefined;

      insets[edge] += taken;
      overhangs[start] = Math.max(overhangs[start], overhang?.start ?? 0);
      overhangs[end] = Math.max(overhangs[end], overhang?.end ?? 0);
    }
  }
  for (const edge of Edges.ALL) {
    insets[edge] = Math.max(insets[edge], overhangs[edge] - margins[edge]);
  }
  return insets;
}

function childrenAt(children: Children, position: Position): [string, Child][] {
  return [...children].filter(([, { option }]) => option.position === position);
}

export default XYLayout;
