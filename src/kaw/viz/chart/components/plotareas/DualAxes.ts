import metrics from '../../layout/metrics.ts';
import type { LayoutInfo } from '../../layout/XYLayout.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { Size } from '../contracts.ts';
import type XYPlotArea from './XYPlotArea.ts';
import type { ValueAxisPlace } from './XYPlotArea.ts';

const AXES = ['valueAxis', 'valueAxis2'] as const;

/** The rules of a plot area with two value axes, which face each other and take the colours of their series. */
const DualAxes = {
  placesIn(area: XYPlotArea): ValueAxisPlace[] {
    const [first, second] = area._isHorizontal()
      ? (['top', 'bottom'] as const)
      : (['left', 'right'] as const);
    const hasScrollbar = area._isInteractive();

    return [
      { name: 'valueAxis', feed: 'valueAxis', position: first, hasScrollbar: false },
      { name: 'valueAxis2', feed: 'valueAxis2', position: second, hasScrollbar },
    ];
  },

  /** Has both axes measured, and checked together, before all else. */
  arrange(area: XYPlotArea): void {
    const both = allOrNone.bind(null, area);

    area.setLayoutSequence(
      area._isHorizontal()
        ? ['bottom', 'top', both, 'left', 'right']
        : ['left', 'right', both, 'bottom', 'top'],
    );
  },

  /** Where semantic rules recolour the series, no series' colour stands for an axis any more. */
  applyColors(area: XYPlotArea, { color, color2 }: ChartData): void {
    const properties = area._properties.origin;
    const semantics = area._runtime.semanticManager();

    if (semantics.isOverrideMode() && semantics.shouldChangeColor()) {
      const other = area._categoryAxis.getName();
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
  },
};

/** A step of the layout: one scale alone would seem to hold for all series, so both show or neither. */
function allOrNone(
  area: XYPlotArea,
  sizes: Record<string, Size>,
  remaining: Size,
  info: LayoutInfo,
): void {
  if (!AXES.every((name) => area._properties.origin.get(`${name}.visible`) === true)) {
    return;
  }
  const side = area._isHorizontal() ? 'height' : 'width';
  const bodyOf = (name: string) =>
    info.preferredSizeTable[name]?.extra?.componentsPrfSize.axisBody ?? 0;
  const haveRoom = () => AXES.every((name) => sizes[name][side] > 0);
  const giveBack = (amountOf: (name: string) => number) => {
    for (const name of AXES) {
      const amount = amountOf(name);
      sizes[name][side] -= amount;
      remaining[side] += amount;
    }
  };

  // the one that is measured first has taken what it likes
  const [first, second] = area._isHorizontal() ? AXES.toReversed() : AXES;
  const [firstEdge, secondEdge] = area._isHorizontal()
    ? (['bottom', 'top'] as const)
    : (['left', 'right'] as const);
  const most =
    metrics.AXIS.MAX_SHARE_OF_TWO * (remaining[side] + sizes[first][side] + sizes[second][side]);
  const isSecondBare = () => bodyOf(first) > 0 && !bodyOf(second);

  if (isSecondBare()) {
    info.measure(secondEdge, most - sizes[first][side]);
  }
  if (isSecondBare()) {
    // a little less makes it write its numbers in short
    info.measure(firstEdge, sizes[first][side] - 1);
    info.measure(secondEdge, most - sizes[first][side]);
  }
  if (haveRoom() && !AXES.every(bodyOf)) {
    giveBack(bodyOf);
  }
  if (!haveRoom()) {
    giveBack((name) => sizes[name][side]);
  }
}

export default DualAxes;
