import Constants from '../../framework/common/util/Constants.ts';
import NumberUtils from '../../framework/common/util/NumberUtils.ts';
import type BaseComponent from '../components/BaseComponent.ts';
import type {
  Child,
  Children,
  Edge,
  LayoutResult,
  PreferredSize,
  Size,
} from '../components/contracts.ts';
import BaseLayout, { type BaseLayoutKeys } from './BaseLayout.ts';
import Edges from './Edges.ts';
import fitSpacings from './fitSpacings.ts';
import metrics from './metrics.ts';

export interface AxisLayoutKeys extends BaseLayoutKeys {
  sortOrderFn(a: Child, b: Child): number;
  sortPriorityFn(a: Child, b: Child): number;
  /** The gap before a child, for the chart's size across the axis. */
  offsetFn(child: Child, reference: number): number;
  sizeFn(child: Child, available: Size): PreferredSize;
  /** The chart's size inside its paddings. */
  rootWidth: number;
  rootHeight: number;
  /** The chart's size. */
  roughWidth: number;
  roughHeight: number;
  position: Edge | null;
  /** A "fixed" axis may be thicker than its parts: its title then keeps to the outer edge. */
  layoutAlgorithm: 'auto' | 'fixed';
}

export interface AxisSize extends Size {
  extra: {
    /** The aliases of the parts that got room, by priority. */
    visibleComponents: string[];
    /** The thickness of each of them. */
    componentsPrfSize: Record<string, number>;
  };
}

/** The room of one part across the axis. */
interface Claim {
  child: Child;
  gap: number;
  thickness: number;
}

const { AXIS } = metrics;

/** Stacks the parts of an axis from the plot outwards. They get their room by priority. */
export class AxisLayout extends BaseLayout<AxisLayoutKeys> {
  constructor(container?: BaseComponent) {
    super(container);
    this.config.add({
      sortOrderFn: (a, b) => (a.option.order ?? 0) - (b.option.order ?? 0),
      sortPriorityFn: (a, b) => (a.option.priority ?? 0) - (b.option.priority ?? 0),
      offsetFn: ({ option }, reference) =>
        option.offsetType === Constants.AXIS.FIX_LAYOUT_TYPE
          ? AXIS.FIX_TITLE_OFFSET
          : (option.offset ?? 0) * reference,
      sizeFn: ({ module }, available) => module.getPreferredSize(available),
      rootWidth: 0,
      rootHeight: 0,
      roughWidth: 0,
      roughHeight: 0,
      position: null,
      layoutAlgorithm: 'auto',
    });
  }

  getPreferredSize(children: Children): AxisSize {
    const position = this.config.get('position');
    const claims = this._claim(children, (size, maximum) => size[maximum] ?? 0);
    const thicknesses = claims.map(
      ({ child, thickness }) => [child.module.alias, thickness] as const,
    );

    return {
      extra: {
        visibleComponents: thicknesses.map(([alias]) => alias),
        componentsPrfSize: Object.fromEntries(thicknesses),
      },
      ...Edges.size(position, this._total()[Edges.orientation(position).length], sumOf(claims)),
    };
  }

  /** A part without room gets the thickness 0. */
  override layout(children: Children): LayoutResult {
    const position = this.config.get('position') ?? 'bottom';
    const { length, thickness } = Edges.orientation(position);
    const free = { x: 0, y: 0, ...this._total() };
    const plotSide = Edges.opposite(position);
    const sortOrder = this.config.get('sortOrderFn');
    const claims = this._claim(
      children,
      (size, maximum, room) => fitSpacings(room, size.spacings) || (size[maximum] ?? 0),
    ).sort((a, b) => sortOrder(a.child, b.child));
    const result: LayoutResult = {};

    // the body takes what is left over: its line stays at the plot, and the title at the outer edge
    const body = claims.find(({ child }) => child.module.alias === Constants.AXIS.BODY_NAME);
    const slack = free[thickness] - sumOf(claims);
    if (body) {
      body.thickness += slack;
    } else if (this.config.get('layoutAlgorithm') === 'fixed') {
      Edges.cut(free, plotSide, slack);
    }

    for (const claim of claims) {
      Edges.cut(free, plotSide, claim.gap);
      result[claim.child.module.alias] = Edges.cut(free, plotSide, claim.thickness);
    }
    for (const alias of children.keys()) {
      result[alias] ??= { x: 0, y: 0, ...Edges.size(position, free[length], 0) };
    }
    return NumberUtils.preciseObject(result);
  }

  /** The parts that get room. The first that does not fit keeps out all later ones. */
  private _claim(
    children: Children,
    thicknessOf: (size: PreferredSize, maximum: 'maxWidth' | 'maxHeight', room: number) => number,
  ): Claim[] {
    const position = this.config.get('position');
    const { length, minLength, thickness, maxThickness } = Edges.orientation(position);
    const total = this._total();
    const claims: Claim[] = [];

    for (const child of this._dictToArray(children).sort(this.config.get('sortPriorityFn'))) {
      const gap = this._gapBefore(child, thickness);
      const room = NumberUtils.round(total[thickness] - sumOf(claims) - gap);
      const size = this.config.get('sizeFn')(child, Edges.size(position, total[length], room));
      const wanted = NumberUtils.round(thicknessOf(size, maxThickness, room));

      if (wanted === 0) {
        continue;
      }
      if (wanted > room || Math.ceil(size[minLength] ?? 0) > Math.ceil(total[length])) {
        break;
      }
      claims.push({ child, gap, thickness: wanted });
    }
    return claims;
  }

  private _gapBefore(child: Child, thickness: 'width' | 'height'): number {
    const { config } = this;

    if (config.get('isFixedPadding') && child.module.alias === Constants.AXIS.TITLE_NAME) {
      return AXIS.FIX_SPACING_MAX_IN_PX;
    }
    return Math.min(
      config.get('offsetFn')(child, config.get(thickness === 'width' ? 'rootWidth' : 'rootHeight')),
      AXIS.SPACING_TO_ROUGH * Math.min(config.get('roughWidth'), config.get('roughHeight')),
      AXIS.SPACING_MAX_IN_PX,
    );
  }

  private _total(): Size {
    return { width: this.config.get('totalWidth'), height: this.config.get('totalHeight') };
  }
}

function sumOf(claims: Claim[]): number {
  return claims.reduce((sum, { gap, thickness }) => sum + gap + thickness, 0);
}

export default AxisLayout;
