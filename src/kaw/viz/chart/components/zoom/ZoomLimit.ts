import type { Plot } from '../plotareas/Plot.ts';

/** The smallest and the largest factor by which a plot may be zoomed. */

export type ZoomDirection = 'x' | 'y' | 'xy';

export interface ZoomContext {
  main: {
    _renderType: string;
    /** The plot's window was asked to be smaller than its data points allow. */
    isTruncatedWindowInput?: boolean;
  };
  plot: Plot;
  /** The axes that scale with each direction. */
  axisByDirection?: Partial<
    Record<'x' | 'y', ({ getMaxZoomRatio(): number } | null | undefined)[]>
  >;
  isHorizontal?: boolean;
}

type Limits = [min: number, max: number];

const ZoomLimit = {
  /** Up to the largest size of a data point. */
  Bar({ main, plot, isHorizontal }: ZoomContext): Limits {
    const side = isHorizontal ? 'height' : 'width';
    const widest =
      plot.getRealSizeByFixedDPSize?.(plot._properties.get('dataPointSize.max'))[side] ?? 0;
    const present = main.isTruncatedWindowInput ? plot.getRealSize()[side] : 0;
    const visible = plot.getSize()[side];

    return [1, visible > 0 ? Math.max(widest / visible, present / visible, 1) : 1];
  },

  /** As far as all axes of the direction allow. */
  Regular({ axisByDirection }: ZoomContext, direction: ZoomDirection): Limits {
    const ratios = (['x', 'y'] as const)
      .filter((letter) => direction.includes(letter))
      .flatMap((letter) => axisByDirection?.[letter] ?? [])
      .map((axis) => axis?.getMaxZoomRatio() ?? Number.MAX_VALUE);

    return [1, Math.max(Math.min(...ratios), 1)];
  },

  byChart(context: ZoomContext, direction: ZoomDirection): Limits {
    return /bar|column|combination|bullet|waterfall/.test(context.main._renderType)
      ? ZoomLimit.Bar(context)
      : ZoomLimit.Regular(context, direction);
  },
};

export default ZoomLimit;
