import deepClone from '../../../../../base/util/deepClone.ts';
import type Selection from '../../../../framework/common/svg/Selection.ts';
import xyTransformUtils, { type Translation } from '../../container/utils/xyTransformUtils.ts';
import type { Box, Point } from '../../contracts.ts';
import type { ReferenceLineProps, ReferenceLineSettings } from '../../referencelines/requests.ts';
import type BasePlot from '../BasePlot.ts';

/** Has labels and reference lines drawn over the marks of a plot, and keeps them in step with it. */
const PlotOverlays = {
  /** The labels of a trellis are drawn by the trellis. */
  drawDataLabels(plot: BasePlot, parent: Selection, group: SVGGElement): void {
    const labels = plot._dataLabels;
    if (!labels || !plot._data) {
      return;
    }
    labels.setData(plot._data);
    labels.setDataShapesGroupNode(group);
    labels.setSize(plot.getRealSize());
    labels.setRealSize(plot.getRealSize());
    labels.setBackgroundColor(plot._styles.background);

    if (!plot._isInTrellis) {
      labels.render(parent);
    }
  },

  /** Hides the numbers that would be read without a digit: 83.3 as 3.3 at the edge, or as 83 beneath a label. */
  drawReferenceLines(plot: BasePlot, moved?: Partial<Point>): void {
    const renderer = plot.getReferenceLineRenderer();
    const selection = plot._getDpPlotNode();
    const settings = renderer && referenceLineSettings(plot);
    const lines = plot.getReferenceLines();
    const offset = { x: moved?.x ?? plot._offset.x, y: moved?.y ?? plot._offset.y };
    const numbers = (plot._dataLabels?.drawn ?? []).map(({ node, ink }) => {
      const box = { ...ink, x: ink.x + offset.x, y: ink.y + offset.y };
      return { node, box, isCut: isCutByScroll(plot, box) };
    });

    if (settings && selection) {
      lines?.cleanReferenceLineItems(numbers.filter(({ isCut }) => !isCut).map(({ box }) => box));
      renderer.render({
        dataModel: plot._data?.rawData.dataModel,
        xHandlers: plot._xHandlers,
        yHandlers: plot._yHandlers,
        props: referenceLineProps(plot, settings, offset),
        selection,
        isPercentage: plot._data?._seriesType === 'percentage',
        originalProps: plot._properties.origin,
        plotInstance: plot,
        clipPath: plot.clipPath,
        ...plot.getSize(),
      });
    }
    for (const { node, box, isCut } of numbers) {
      node?.attr('display', isCut || lines?.covers(box) ? 'none' : null);
    }
  },

  /** Moves nodes that lie outside the scrolled group to the plot's present zoom and offset. */
  follow(plot: BasePlot, nodes: readonly Selection[]): void {
    const status = plot._runtime.statusManager();

    for (const node of nodes) {
      xyTransformUtils.adjustXYTranslate(
        node,
        status.get<Point | null>('plot.transform.scale'),
        status.get<Translation | undefined>('plot.transform.translate'),
      );
    }
  },
};

/** Whether an edge that the plot scrolls beneath cuts the box, by more than the rim of a letter. */
function isCutByScroll(plot: BasePlot, { x, y, width, height }: Box): boolean {
  const [size, whole] = [plot.getSize(), plot.getRealSize()];
  const isCut = (start: number, length: number, side: 'width' | 'height') =>
    whole[side] > size[side] && (start < -1 || start + length > size[side] + 1);

  return isCut(x, width, 'width') || isCut(y, height, 'height');
}

/** A copy of the settings, with the default colours in the place of empty ones. */
function referenceLineSettings({ _properties }: BasePlot): ReferenceLineSettings | undefined {
  const settings = deepClone(_properties.get<ReferenceLineSettings | undefined>('referenceLine'));
  const style = settings?.defaultStyle;
  const defaults = _properties.getDefault<ReferenceLineSettings>('referenceLine')?.defaultStyle;

  if (style) {
    style.color ||= defaults?.color;
    style.label ??= {};
    style.label.background ||= defaults?.label?.background;
    style.label.color ||= defaults?.label?.color;
  }
  return settings;
}

function referenceLineProps(
  plot: BasePlot,
  referenceLine: ReferenceLineSettings,
  offset: Point,
): ReferenceLineProps {
  const env = plot._runtime.envManager();
  const props: ReferenceLineProps = {
    referenceLine,
    offset,
    realSize: plot.getRealSize(),
    textAnchor: env.textAnchor(),
    ellipsisOptions: { reverseDots: env.reverseDots(), needRealLength: true },
  };

  for (const axis of Object.keys(referenceLine.line ?? {})) {
    props[`${axis}Color`] = plot._properties.origin.get(`${axis}.color`);
  }
  return props;
}

export default PlotOverlays;
