import deepClone from '../../../../../base/util/deepClone.ts';
import type Selection from '../../../../framework/common/svg/Selection.ts';
import xyTransformUtils, { type Translation } from '../../container/utils/xyTransformUtils.ts';
import type { Box, Point } from '../../contracts.ts';
import type Label from '../../datalabels/Label.ts';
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

  drawReferenceLines(plot: BasePlot, offset?: Partial<Point>): void {
    const renderer = plot.getReferenceLineRenderer();
    const selection = plot._getDpPlotNode();
    const settings = renderer && referenceLineSettings(plot);

    if (settings && selection) {
      const props = referenceLineProps(plot, settings, offset);
      const lines = plot.getReferenceLines();
      const numbers = plot._dataLabels?.drawn ?? [];
      const inWindow = ({ ink }: Label): Box => ({
        ...ink,
        x: ink.x + props.offset.x,
        y: ink.y + props.offset.y,
      });

      lines?.cleanReferenceLineItems(numbers.map(inWindow));
      renderer.render({
        dataModel: plot._data?.rawData.dataModel,
        xHandlers: plot._xHandlers,
        yHandlers: plot._yHandlers,
        props,
        selection,
        isPercentage: plot._data?._seriesType === 'percentage',
        originalProps: plot._properties.origin,
        plotInstance: plot,
        clipPath: plot.clipPath,
        ...plot.getSize(),
      });
      // with a digit covered, 88.4 is read as 88
      for (const number of numbers) {
        number.node?.attr('display', lines?.covers(inWindow(number)) ? 'none' : null);
      }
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
  offset: Partial<Point> | undefined,
): ReferenceLineProps {
  const env = plot._runtime.envManager();
  const props: ReferenceLineProps = {
    referenceLine,
    offset: { x: offset?.x ?? plot._offset.x, y: offset?.y ?? plot._offset.y },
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
