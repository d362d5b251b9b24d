import type { Size } from '../../../ui/dom/Geometry.ts';
import metrics from '../../chart/layout/metrics.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type { ModuleNode } from '../manifests/types.ts';
import domposition from '../util/fn/domposition.ts';
import BaseContainer from './BaseContainer.ts';
import type { Module, ModuleWith } from './contract.ts';
import type { StackItem, StackLayout } from './layout/Stack.ts';
import type { Bounds, Edge, PreferredSize } from './layout/types.ts';
import constants from './legend/constants.ts';

/** Between two legends, in pixels. */
const { SPACING } = metrics.LEGEND;
/** Of the chart, across the edge at which the legends stand. */
const { MAX_SHARE } = metrics.DOCK;
/** What the rest of the chart keeps at least, in pixels. */
const LEAST_REST = { width: 120, height: 80 };
/** What the group may lack of its wish: sizes of bubbles and of the plot are settled but for a pixel. */
const TOLERANCE = 1;

type Legend = ModuleWith<'properties' | 'width' | 'height' | 'room' | 'getPreferredSize'>;

interface Wish extends StackItem {
  order: number;
  module: Legend;
  size: PreferredSize;
}

/**
 * The legends of a chart, one after another. They lie above and below a chart and stand beside it, and
 * leave most of it to the plot.
 */
export class LegendGroup extends BaseContainer {
  private _room: Size = { width: 0, height: 0 };

  /** Takes new properties of the chart, and answers those of the group. */
  override properties(values?: PropertyTree): unknown {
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
    const side = this._isLying() ? 'height' : 'width';
    const limit = Math.min(this._room[side] * MAX_SHARE, this._room[side] - LEAST_REST[side]);
    const wishes = this._wishes({ ...this._room, [side]: limit });
    const all = (name: keyof PreferredSize) => wishes.map(({ size }) => size[name]);

    return wishes.length === 0
      ? constants.NO_PLACE
      : {
          minWidth: Math.min(...all('minWidth')),
          minHeight: Math.min(...all('minHeight')),
          maxWidth: Math.max(...all('maxWidth')),
          maxHeight: Math.max(...all('maxHeight')),
        };
  }

  override layout(
    _config: ModuleNode,
    width: number,
    height: number,
    children: Record<string, Module>,
    selections: Parameters<BaseContainer['layout']>[4],
  ): Record<string, Bounds> {
    const wishes = this._wishes({ width, height });
    const stack = (children.layout as object as StackLayout)
      .width(width)
      .height(height)
      .gravity(-1)
      .spacing(SPACING)
      .position(this._position())
      .size((wish: Wish) => wish.size)
      .sort((a: Wish, b: Wish) => a.order - b.order);

    for (const legend of this._legends()) {
      legend.width(0);
      legend.height(0);
    }
    const places = stack(wishes, 'left');
    const bounds = Object.fromEntries(
      wishes.map(({ module }) => [
        module.alias!,
        { ...places[module.alias!], width: module.width(), height: module.height() },
      ]),
    );
    domposition(bounds, selections);
    return bounds;
  }

  /** Whoever is around the legends has a background for them too. */
  override drawBackground(): void {}

  private _legends(): Legend[] {
    return Object.entries(this._modules)
      .filter(([alias]) => this._selections[alias])
      .map(([, module]) => module as Legend);
  }

  /** What the legends want that have room beside each other. One for sizes alone is rather cut. */
  private _wishes(room: Size): Wish[] {
    const isLying = this._isLying();
    const legends = this._legends();
    const wishes = legends
      .map((module): Wish => {
        const { layout } = this._config.modules![module.alias!]!.configure?.properties ?? {};
        return { module, order: layout?.order ?? 0, size: ask(module, room) };
      })
      .filter(({ size }) => size.maxWidth > 0 && size.maxHeight > 0)
      .sort((a, b) => a.order - b.order);
    if (legends.length === 1 && legends[0].alias === 'sizeLegend') {
      return wishes;
    }

    let free = isLying ? room.width : room.height;
    const across = isLying ? room.height : room.width;
    const fitting = wishes.filter(({ size: { minWidth, minHeight } }) => {
      const [length, thickness] = isLying ? [minWidth, minHeight] : [minHeight, minWidth];
      const fits = length <= free + TOLERANCE && thickness <= across + TOLERANCE;

      free -= fits ? length + SPACING : 0;
      return fits;
    });
    // how high one is depends on what the others leave of the row
    return isLying && fitting.length > 1
      ? fitting.map((wish) => {
          const width = wish.size.minWidth + free + SPACING;
          return { ...wish, size: ask(wish.module, { ...room, width }) };
        })
      : fitting;
  }

  private _position(): Edge {
    return this._ownProperties.layout?.position ?? 'right';
  }

  private _isLying(): boolean {
    return this._position() === 'top' || this._position() === 'bottom';
  }
}

function ask(legend: Legend, room: Size): PreferredSize {
  legend.room(room);
  return legend.getPreferredSize();
}

export default LegendGroup;
