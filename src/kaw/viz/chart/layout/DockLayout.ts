/*
 * Divides the chart's area among the children of the chart view. The paddings are settled first
 * and leave a free box, from which docked children cut their strips one after another, so each
 * choice narrows the room of the later ones. A second pass gives the remaining box to the children
 * without an edge and tells every child its size. The margins in the config are valid only after
 * that.
 */
import NumberUtils from '../../framework/common/util/NumberUtils.ts';
import type BaseComponent from '../components/BaseComponent.ts';
import type {
  Box,
  Child,
  ChildOption,
  Children,
  Edge,
  LayoutResult,
  Margins,
  PreferredSize,
  RenderOptions,
  Size,
} from '../components/contracts.ts';
import BaseLayout, { type BaseLayoutKeys } from './BaseLayout.ts';
import Edges from './Edges.ts';
import fitSpacings from './fitSpacings.ts';
import metrics from './metrics.ts';

type Padding = number | null | undefined;

export interface DockLayoutKeys extends BaseLayoutKeys {
  /**
   * Null or undefined leaves the value to be derived; a side without its own setting follows this
   * one.
   */
  padding: Padding;
  paddingTop: Padding;
  paddingRight: Padding;
  paddingBottom: Padding;
  paddingLeft: Padding;

  /** After a layout: the free room around the central child. */
  margins: Margins | undefined;
}

const PADDING_KEYS = {
  top: 'paddingTop',
  right: 'paddingRight',
  bottom: 'paddingBottom',
  left: 'paddingLeft',
} as const;

/**
 * The layout of the chart view. In the order of their priority, children with an edge take a strip of
 * what is left inside the paddings; one that does not fit gets no room. The others share the centre.
 */
export class DockLayout extends BaseLayout<DockLayoutKeys> {
  static readonly Position = {
    top: 'top',
    bottom: 'bottom',
    left: 'left',
    right: 'right',
  } as const;

  constructor(container?: BaseComponent) {
    super(container);
    this.config.add({
      padding: null,
      paddingTop: null,
      paddingRight: null,
      paddingBottom: null,
      paddingLeft: null,

      margins: undefined,
    });
  }

  override layout(children: Children, options: RenderOptions = {}): LayoutResult {
    const total = { width: this.config.get('totalWidth'), height: this.config.get('totalHeight') };
    const margins = this._resolvePaddings(total);
    const free = Edges.inset(total, margins);
    const result: LayoutResult = {};
    // Lower numbers go first, and equal ones keep the order of the children, since the sort is
    // stable. The copy leaves the map itself as it is.
    const byPriority = [...children].sort(
      ([, a], [, b]) => (a.option.priority ?? 0) - (b.option.priority ?? 0),
    );

    for (const [name, child] of byPriority) {
      const edge = edgeOf(child.option);
      if (!edge) {
        continue;
      }
      const gap = this._gap(child.option, edge, total);
      const thickness = thicknessOf(child, edge, free, total, options);

      if (thickness > 0) {
        // The strip is cut before the gap, so the gap lies on the inner side, towards the centre.
        // The margin of this edge is then that gap alone, as the padding now lies outside the
        // child. A refused child changes neither the free box nor the margins.
        result[name] = Edges.cut(free, edge, thickness);
        Edges.cut(free, edge, gap);
        margins[edge] = gap;
      } else {
        result[name] = { x: 0, y: 0, width: 0, height: 0 };
      }
    }

    // This has to wait until all strips are cut, as only then is the free box final. Central
    // children get copies of it; a refused child keeps its empty box and is still told its size of
    // 0.
    for (const [name, { module }] of byPriority) {
      const { width, height } = (result[name] ??= { ...free });
      module.setSize({ width, height });
    }
    this.config.set({ margins });
    return result;
  }

  /** The paddings in force. They are written back, since the view publishes them. */
  private _resolvePaddings({ width, height }: Size): Margins {
    const { DEFAULT, SMALL_CHART, SMALL_MAX } = metrics.PADDING;
    const side = Math.min(width, height);
    // A default below 1 is a share of the smaller side, so 0.05 of 500 would be 25; otherwise it
    // is the padding itself.
    const standard = Math.floor(DEFAULT < 1 ? DEFAULT * side : DEFAULT);
    const padding = NumberUtils.getPositiveInt(this.config.get('padding'), standard);
    const cap = side <= SMALL_CHART && !this.config.get('isFixedPadding') ? SMALL_MAX : Infinity;
    const paddings = { top: 0, right: 0, bottom: 0, left: 0 };

    for (const edge of Edges.ALL) {
      const key = PADDING_KEYS[edge];
      paddings[edge] = Math.min(NumberUtils.getPositiveInt(this.config.get(key), padding), cap);
      this.config.set(key, paddings[edge]);
    }
    this.config.set({ padding });
    return paddings;
  }

  private _gap({ spacing }: ChildOption, edge: Edge, total: Size): number {
    if (!spacing) {
      return 0;
    }
    if (this.config.get('isFixedPadding')) {
      return spacing.fixedInPX ?? spacing.spacingMaxInPX;
    }
    // The share is taken of the whole chart and not of what is left, so the gap does not depend on
    // the children docked before. A share of 0.02 of 400 is 8, which a maximum of 10 lets pass and
    // one of 5 cuts to 5.
    const share = spacing.spacingWithMainToRough * total[Edges.orientation(edge).thickness];
    return Math.round(Math.min(share, spacing.spacingMaxInPX));
  }
}

function edgeOf({ position, defaultPosition }: ChildOption): Edge | undefined {
  // A position that is no edge falls back to the default; if neither is one, the child belongs to
  // the centre.
  return [position, defaultPosition].find(Edges.isEdge);
}

/** How thick a docked child becomes; 0 when it gets no room. */
function thicknessOf(
  { module, option }: Child,
  edge: Edge,
  free: Box,
  total: Size,
  options: RenderOptions,
): number {
  const { thickness, length, maxThickness } = Edges.orientation(edge);
  const fixed = fixedSize(option[thickness], total[thickness]);
  const maximum = maximumSize(fixed, option[maxThickness], total[thickness]);
  // A maximum from the options replaces the share, but the free room holds in both cases: 0.3 of
  // 400 is 120, yet only 100 if no more is free.
  const limitFor = (share: number = metrics.DOCK.MAX_SHARE) =>
    Math.min(free[thickness], maximum ?? share * total[thickness]);

  const preferred = module.getPreferredSize(Edges.size(edge, free[length], limitFor()), options);
  if (options.pagination?.mode === 'update' && options.plotAreaLayout) {
    module.resetPreviousLimit?.(preferred);
  }
  // The limit is computed again because the child's answer may bring its own share; the question
  // above had to use the general one.
  const limit = limitFor(preferred.maxSizeConstant);
  const wanted = preferred.spacings
    ? fitSpacings(limit, preferred.spacings)
    : (preferred[thickness] ?? preferred[maxThickness] ?? 0);
  // A fixed size takes the place of the wanted one. If 33.2 is wanted, 34 is granted, or 30 under
  // a limit of 30; with hideOversize the latter refuses the child.
  const granted = Math.min(fixed ?? Math.ceil(wanted), limit);
  const isRefused = preferred.hideOversize && granted < wanted;

  return wanted > 0 && !isRefused && fits(Edges.size(edge, free[length], granted), preferred)
    ? granted
    : 0;
}

function fixedSize(setting: ChildOption['width'], total: number): number | undefined {
  // A missing setting parses to NaN and fails the comparison, as does a negative one. A 0 passes
  // and leaves the child without room.
  return Number.parseFloat(String(setting)) >= 0
    ? NumberUtils.getSizeValue(setting, total)
    : undefined;
}

/** A fixed size is not held down by a smaller maximum. */
function maximumSize(
  fixed: number | undefined,
  setting: ChildOption['maxWidth'],
  total: number,
): number | undefined {
  // With a fixed size of 120, a maximum of 80 gives 120 and one of 200 gives 200. If both are
  // missing, the result is undefined and the share applies.
  return setting === undefined
    ? fixed
    : Math.max(fixed ?? 0, NumberUtils.getSizeValue(setting, total));
}

/** Whether both the space and the preferred size itself hold the minimum. */
function fits(space: Size, preferred: PreferredSize): boolean {
  const { width, height, minWidth = 0, minHeight = 0 } = preferred;
  const holdsMinimum = (size: Size) =>
    NumberUtils.round(size.width - minWidth) >= 0 &&
    NumberUtils.round(size.height - minHeight) >= 0;

  // The differences are rounded so that tiny floating point errors do not refuse a child. The
  // preferred size is tested only if both its sides are known and not 0.
  return holdsMinimum(space) && (!width || !height || holdsMinimum({ width, height }));
}

export default DockLayout;
