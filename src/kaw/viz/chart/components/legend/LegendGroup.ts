/*
 * Arranges the legends of a chart along one edge, as a component that can be measured, sized and
 * drawn. Control runs from getPreferredSize, which measures the legends and keeps their limits,
 * through setSize to render, where the layout algorithm turns those limits into places and the
 * legends are drawn and moved there. Measuring has to come before render, because _configLayout
 * reads the limits, the dedicated flag and the _maxSize that getPreferredSize leaves behind.
 * Whether the group is visible is published as the default of computedVisibility.
 */
import Selection, { type DrawnElement } from '../../../framework/common/svg/Selection.ts';
import PositionUtil from '../../../framework/common/util/PositionUtil.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import type { PropertyDefinition } from '../../../framework/property/PropertyManager.ts';
import Edges from '../../layout/Edges.ts';
import LegendLayout from '../../layout/LegendLayout.ts';
import metrics from '../../layout/metrics.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { ComponentOptions } from '../BaseComponent.ts';
import UIContainer from '../container/UIContainer.ts';
import type {
  Children,
  Edge,
  LayoutResult,
  LegendHolder,
  PreferredSize,
  Size,
  SizeLimits,
} from '../contracts.ts';
import ZoneUtil from '../util/ZoneUtil.ts';
import BaseLegend from './BaseLegend.ts';

const { SPACING } = metrics.LEGEND;
const IS_HORIZONTAL = 'legendGroup.isHorizontal';

/**
 * The legends of a chart, one after another along an edge. Where the setting "renderTo" answers an
 * element, they are dedicated: they are drawn there and take no room in the chart.
 */
export class LegendGroup
  extends UIContainer<ChartData, ComponentOptions, LegendLayout>
  implements LegendHolder
{
  override supportFixedLayout = true;
  private _position: Edge | null = null;
  private _defaultPosition: Edge | null = null;
  /**
   * By alias, from the latest measuring; _configLayout hands them to the layout algorithm.
   */
  private _limits = new Map<string, SizeLimits>();
  private _isDedicated = false;
  /** Of the element into which dedicated legends are drawn. */
  private _maxSize: Size = { width: 0, height: 0 };
  /** Outlives `clearSize`, for a further page of paged data. */
  private _previousSize: Size = { width: 0, height: 0 };

  constructor(runtime: Runtime, options: ComponentOptions) {
    super(runtime, options);
    this.setLayoutAlgorithm(new LegendLayout());
    runtime.statusManager().add(IS_HORIZONTAL, false);
    ZoneUtil.register(runtime, 'legend', () => (this.isVisible() ? this._parent : null));
  }

  override setPosition(position: Edge): this {
    this._position = position;
    this._runtime.statusManager().set(IS_HORIZONTAL, PositionUtil.isHorizontal(position));
    return this;
  }

  setDefaultPosition(position: Edge): this {
    this._defaultPosition = position;
    return this;
  }

  override getPosition(): Edge | null {
    const candidates = [this._position, this._properties.get('layout.position')];
    // A position given to setPosition beats the setting, and the default serves when neither is an
    // edge. An unusable value is passed over rather than returned.
    return candidates.find(Edges.isEdge) ?? this._defaultPosition;
  }

  override setData(data: ChartData): this {
    for (const legend of this._legends()) {
      legend.setData(data);
    }
    return super.setData(data);
  }

  /** As thick as its thickest legend; it has room as long as one of them has. */
  override getPreferredSize(available: Size = this._size): PreferredSize {
    const edge = this.getPosition();
    const { length, minLength, maxLength, minThickness, maxThickness } = Edges.orientation(edge);

    this._isDedicated = Boolean(this._separateElement());
    this._limits = this._measureLegends(available);

    // A legend without thickness must neither add spacing to the total nor pull the minimums down
    // to zero.
    const limits = [...this._limits.values()].filter((own) => own[maxThickness] > 0);
    if (limits.length === 0) {
      return { width: 0, height: 0 };
    }
    const all = (name: keyof SizeLimits) => limits.map((own) => own[name]);
    // The sum has no start value, so spacing falls between legends but not before the first:
    // lengths of 100 and 80 give 180 plus one SPACING. The empty case has to return earlier, as
    // reduce would throw on it.
    const total = all(maxLength).reduce((sum, own) => sum + SPACING + own);
    const thickness = Math.max(...all(maxThickness));

    // Kept without the cap of the available length that applies inside the chart, since dedicated
    // legends are laid out in their full total.
    this._maxSize = Edges.size(edge, total, thickness);
    return this._isDedicated
      ? { width: 0, height: 0 }
      : {
          ...Edges.size(edge, Math.min(total, available[length]), thickness),
          [minLength]: Math.min(...all(minLength)),
          [minThickness]: Math.min(...all(minThickness)),
        };
  }

  override setSize(size: Partial<Size>): this {
    super.setSize(size);
    this._previousSize = this._size;
    for (const legend of this._legends()) {
      if (legend.visible()) {
        legend.setSize(this._size);
      }
    }
    return this._publishVisibility();
  }

  override clearSize(keep?: boolean): this {
    return super.clearSize(keep)._publishVisibility();
  }

  override resetPreviousLimit(limits: PreferredSize): void {
    const edge = this.getPosition();
    const { thickness, minThickness, maxThickness } = Edges.orientation(edge);
    const previous = this._previousSize[thickness];

    // A previous thickness of 0, as before the first setSize, leaves the limits alone. Otherwise
    // the three values become equal and the layout has no choice left: a former width of 120 at
    // the right edge pins the width to 120.
    if (edge && previous) {
      limits[thickness] = limits[minThickness] = limits[maxThickness] = previous;
    }
  }

  override render(selection: Selection): void {
    const separate = this._isDedicated ? this._separateElement() : null;

    super.render(selection);
    selection.attr('role', 'listbox').select('.v-m-highlight')?.remove();
    // Laying out gives the legends their sizes through _postLayout, so it has to run before they
    // are drawn.
    const places = this.visible() ? this.layout() : {};

    for (const legend of this._legends()) {
      separate?.attrs({ width: this._maxSize.width, height: legend.height() });
      legend.render(this._wrapperOf(legend.alias, separate ?? selection));
    }
    // The wrappers can be moved only now, since _wrapperOf creates and stores them during the
    // loop.
    this._place(places);
    this._publishVisibility();
  }

  clear(): void {
    for (const legend of this._legends()) {
      legend.clear();
    }
  }

  override destroy(): void {
    this.clear();
    super.destroy();
    this._limits.clear();
  }

  override _addDefaultProperties(): void {
    // Accepts null or anything that starts with a number from 0 up, such as "20%". Other input,
    // such as -5 or "abc", keeps the former value, or null if there was none.
    const size: PropertyDefinition = {
      set: (value, { value: former }) =>
        value === null || Number.parseFloat(value) >= 0 ? value : (former ?? null),
    };

    this._properties.add('layout.width', size);
    this._properties.add('layout.height', size);
    this._properties.add('visible', {
      defaultValue: true,
      serializable: false,
      get: () => this._legends().some((legend) => legend.visible() && legend.hasData()),
    } satisfies PropertyDefinition);
  }

  override _configLayout(): Children {
    const { width, height } = this._isDedicated ? this._maxSize : this._size;
    // Dedicated legends are laid out even while they are not visible, provided that they have
    // data.
    const shown = this._legends().filter(
      (legend) => legend.hasData() && (this._isDedicated || legend.visible()),
    );

    this._layoutAlgorithm?.config.set({
      totalWidth: width,
      totalHeight: this._isDedicated ? height + SPACING : height,
      position: this.getPosition() ?? '',
      legendPreferSizes: this._limits,
    });
    // The entries follow the order of the children, whereas _limits was filled from the last
    // legend to the first. Limits therefore have to be looked up by alias and not by position.
    return new Map(shown.map((module) => [module.alias, { module, option: {} }]));
  }

  override _postLayout(result: LayoutResult): void {
    for (const [name, { width, height }] of Object.entries(result)) {
      this._children.get(name)?.module.setSize({ width, height });
    }
  }

  /** The axes ask for it while they are laid out, which is before the legends are drawn. */
  private _publishVisibility(): this {
    this._properties.setDefault('computedVisibility', this.isVisible());
    return this;
  }

  /** A row of colours may take all the width that it is offered, so the legends after it go first. */
  private _measureLegends(available: Size): Map<string, SizeLimits> {
    const edge = this.getPosition() ?? 'right';
    const limits = new Map<string, SizeLimits>();
    let { width } = available;

    // Reversing works in place, but on the new array that _legends builds for this call, so the
    // order of the children stays as it is.
    for (const legend of this._legends().reverse()) {
      legend.setPosition(edge)._isDedicated = this._isDedicated;
      const own = legend.getPreferredSize({ ...available, width });
      // With 400 available and a last legend of up to 100, the one before it is offered 300 less
      // SPACING, provided that this is still at least 200. Had the last one asked for 250, the
      // rest would fall below half of 400 and the offer would stay at 400.
      const rest = Math.floor(width - own.maxWidth - SPACING);

      limits.set(legend.alias, own);
      // in a narrow chart the colours matter more
      if (PositionUtil.isHorizontal(edge) && own.maxWidth > 0 && rest >= available.width / 2) {
        width = rest;
      }
    }
    return limits;
  }

  private _legends(): BaseLegend[] {
    return [...this._children.values()]
      .map(({ module }) => module)
      .filter((module) => module instanceof BaseLegend);
  }

  private _separateElement(): Selection | null {
    const find = this._properties.get('renderTo');
    const element: DrawnElement | null | undefined = typeof find === 'function' ? find() : null;
    return element ? new Selection(element) : null;
  }

  /** A legend that moves into or out of the chart leaves nothing behind. */
  private _wrapperOf(name: string, target: Selection): Selection {
    const wrapper = target.ensure('g', `v-m-${name}`);
    const former = this._selections.get(name);

    if (former?.node !== wrapper.node) {
      former?.remove();
      this._selections.set(name, wrapper);
    }
    return wrapper;
  }

  /** A centred row moves as a whole, by half of what its legends have left unused. */
  private _place(places: LayoutResult): void {
    const shown = this._legends().filter((legend) => legend.isVisible() && places[legend.alias]);
    // A centred legend that has a place of 200 but is 140 wide leaves 60 unused, so the row moves
    // right by 30. The shares of several centred legends add up, and the sum also moves the shown
    // legends that are not centred.
    const shift = shown
      .filter((legend) => legend._isCentred())
      .reduce(
        (sum, legend) => sum + Math.max(places[legend.alias].width - legend.width(), 0) / 2,
        0,
      );

    for (const { alias } of shown) {
      this._selections.get(alias)?.translate(places[alias].x + shift, places[alias].y);
    }
  }
}

export default LegendGroup;
