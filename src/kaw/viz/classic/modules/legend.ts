import type { Size } from '../../../ui/dom/Geometry.ts';
import metrics from '../../chart/layout/metrics.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type { ModuleNode } from '../manifests/types.ts';
import domposition from '../util/fn/domposition.ts';
import BaseContainer from './BaseContainer.ts';
import type { Module } from './contract.ts';
import type { StackItem } from './layout/Stack.ts';
import type { Bounds, Edge, PreferredSize } from './layout/types.ts';
import constants from './legend/constants.ts';

/** Between two legends, in pixels. */
const { SPACING } = metrics.LEGEND;
/** Of the chart, across the edge at which the legends stand. */
const { MAX_SHARE } = metrics.DOCK;
/** What the rest of the chart keeps at least, in pixels. */
const LEAST_REST = { width: 120, height: 80 };

/**
 * The legends of a chart, one after another. They lie above and below a chart and stand beside it, and
 * leave most of it to the plot.
 */
export class LegendGroup extends BaseContainer {
  private _room: Size = { width: 0, height: 0 };

  /** Takes new properties of the chart, and answers those of the group. */
  override properties(values?: PropertyTree): any {
    if (values === undefined) {
      return this._ownProperties;
    }
    super.properties(values);
    for (const legend of this._legends()) {
      legend.properties({ position: this._position() });
    }
    return this;
  }

  /** How much the chart has for all of its modules. */
  room(size: Size): void {
    this._room = size;
  }

  getPreferredSize(): PreferredSize {
    const isLying = this._isLying();
    const [side, least, most] = isLying
      ? (['height', 'minHeight', 'maxHeight'] as const)
      : (['width', 'minWidth', 'maxWidth'] as const);
    const limit = Math.min(this._room[side] * MAX_SHARE, this._room[side] - LEAST_REST[side]);
    const sizes = this._askLegends({ ...this._room, [side]: limit }).filter(isShown);
    if (sizes.length === 0) {
      return constants.NO_PLACE;
    }

    const all = (name: keyof PreferredSize) => sizes.map((size) => size[name]);
    const whole = {
      minWidth: Math.min(...all('minWidth')),
      minHeight: Math.min(...all('minHeight')),
      maxWidth: Math.max(...all('maxWidth')),
      maxHeight: Math.max(...all('maxHeight')),
    };
    // a legend that is too large for the chart is no reason to take more of it
    return all(least).some((length) => length > limit)
      ? { ...whole, [most]: Math.min(...all(most)) }
      : whole;
  }

  override layout(
    config: ModuleNode,
    width: number,
    height: number,
    children: Record<string, Module>,
    selections: Parameters<BaseContainer['layout']>[4],
  ): Record<string, Bounds> {
    const legends = this._legends();
    const sizes = this._askLegends({ width, height });
    const sizeOf = new Map(legends.map((legend, index) => [legend, sizes[index]]));
    const stack = children.layout
      .width(width)
      .height(height)
      .gravity(-1)
      .spacing(SPACING)
      .position(this._position())
      .size(({ module }: StackItem) => sizeOf.get(module))
      .sort((a: StackItem, b: StackItem) => (a.order ?? 0) - (b.order ?? 0));

    for (const legend of legends) {
      legend.width(0).height(0);
    }
    const items = legends
      .filter((legend) => isShown(sizeOf.get(legend)!))
      .map((legend): StackItem => {
        const { order } = config.modules![legend.alias!]!.configure?.properties?.layout ?? {};
        return { module: legend, order };
      });
    const places: Record<string, { x: number; y: number }> = stack(items, 'left');
    const bounds = Object.fromEntries(
      items.map(({ module }) => [
        module.alias!,
        { ...places[module.alias!], width: module.width(), height: module.height() },
      ]),
    );
    domposition(bounds, selections);
    return bounds;
  }

  /** Whoever is around the legends has a background for them too. */
  override drawBackground(): void {}

  private _legends(): Module[] {
    return Object.entries(this._modules)
      .filter(([alias]) => this._selections[alias])
      .map(([, module]) => module);
  }

  /** Side by side, each gets what the others can spare. */
  private _askLegends(room: Size): PreferredSize[] {
    const legends = this._legends();
    const ask = (legend: Module, size: Size): PreferredSize => {
      legend.room(size);
      return legend.getPreferredSize();
    };
    const sizes = legends.map((legend) => ask(legend, room));
    if (!this._isLying() || sizes.filter(isShown).length < 2) {
      return sizes;
    }
    return legends.map((legend, index) => {
      const others = sizes.filter((size, other) => other !== index && isShown(size));
      const taken = others.reduce((sum, { minWidth }) => sum + minWidth + SPACING, 0);
      return ask(legend, { ...room, width: room.width - taken });
    });
  }

  private _position(): Edge {
    return this._ownProperties.layout?.position ?? 'right';
  }

  private _isLying(): boolean {
    return this._position() === 'top' || this._position() === 'bottom';
  }
}

function isShown({ maxWidth, maxHeight }: PreferredSize): boolean {
  return maxWidth > 0 && maxHeight > 0;
}

export default LegendGroup;
