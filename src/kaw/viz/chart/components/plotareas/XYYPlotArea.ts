import type Runtime from '../../../framework/core/Runtime.ts';
import type { LayoutInfo } from '../../layout/XYLayout.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { Size } from '../contracts.ts';
import type { PlotOptions } from './Plot.ts';
import XYPlotArea, { type PlotAreaOptions, type ValueAxisPlace } from './XYPlotArea.ts';

const AXES = ['valueAxis', 'valueAxis2'] as const;

/** A plot area with two value axes, which face each other and take the colours of their series. */
export class XYYPlotArea extends XYPlotArea {
  constructor(runtime: Runtime, options: PlotAreaOptions) {
    super(runtime, options);

    const both = this.allOrNone.bind(this);
    this.setLayoutSequence(
      this._isHorizontal()
        ? ['bottom', 'top', both, 'left', 'right']
        : ['left', 'right', both, 'bottom', 'top'],
    );
  }

  override setData(data: ChartData): this {
    super.setData(data);
    this._applyAxisColors(data);
    return this;
  }

  /** A step of the layout: one scale alone would seem to hold for all series, so both show or neither. */
  allOrNone(sizes: Record<string, Size>, remaining: Size, info?: LayoutInfo): void {
    if (!AXES.every((name) => this._properties.origin.get(`${name}.visible`) === true)) {
      return;
    }
    const side = this._isHorizontal() ? 'height' : 'width';
    const bodyOf = (name: string) =>
      info?.preferredSizeTable[name]?.extra?.componentsPrfSize.axisBody ?? 0;
    const haveRoom = () => AXES.every((name) => sizes[name][side] > 0);
    const giveBack = (amountOf: (name: string) => number) => {
      for (const name of AXES) {
        const amount = amountOf(name);
        sizes[name][side] -= amount;
        remaining[side] += amount;
      }
    };

    if (info && haveRoom() && !AXES.every(bodyOf)) {
      giveBack(bodyOf);
    }
    if (!haveRoom()) {
      giveBack((name) => sizes[name][side]);
    }
  }

  override _getPlotOptions(): PlotOptions {
    return { isDualValueAxis: true };
  }

  override _getValueAxisPlaces(): ValueAxisPlace[] {
    const [first, second] = this._isHorizontal()
      ? (['top', 'bottom'] as const)
      : (['left', 'right'] as const);
    return [
      { name: 'valueAxis', feed: 'valueAxis', position: first, hasScrollbar: false },
      {
        name: 'valueAxis2',
        feed: 'valueAxis2',
        position: second,
        hasScrollbar: this._isInteractive(),
      },
    ];
  }

  /** Where semantic rules recolour the series, no series' colour stands for an axis any more. */
  private _applyAxisColors({ color, color2 }: ChartData): void {
    const properties = this._properties.origin;
    const semantics = this._runtime.semanticManager();

    if (semantics.isOverrideMode() && semantics.shouldChangeColor()) {
      const other = this._renderType === 'timeseries_combination' ? 'timeAxis' : 'categoryAxis';
      const neutral = properties.get(`${other}.title.style.color`, 'templateValue');

      for (const name of AXES.filter(
        (axis) => !properties.has(`${axis}.title.style.color`, 'value'),
      )) {
        properties.set(`${name}.color`, neutral, false, 'templateValue');
      }
      return;
    }

    [color, color2].forEach((item, index) => {
      const [first] = item?.scale?.getRange() ?? [];
      if (first) {
        properties.setDefault(`${AXES[index]}.color`, first);
      }
    });
    properties.setDefault('valueAxis.title.applyAxislineColor', true);
  }
}

export default XYYPlotArea;
