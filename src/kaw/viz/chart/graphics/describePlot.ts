/*
 * Builds the record of the plot area with queries for its points, labels, lines and reference
 * lines. Points and labels go through one shared PointRecords, while the two kinds of lines are
 * read here and come as flat lists in drawing order. The queries search the drawing when they are
 * called, not when the record is made.
 */
import type { Box } from '../../../ui/dom/Geometry.ts';
import type {
  DataLineRecord,
  PlotRecord,
  Query,
  ReferenceLineRecord,
} from '../../framework/chartmodel/graphicRecords.ts';
import type { DataContext } from '../../framework/chartmodel/types.ts';
import DataGraphics from '../../framework/common/util/DataGraphics.ts';
import Picture from './Picture.ts';
import PointRecords from './PointRecords.ts';

/** A move, a straight line or a curve, with its numbers. */
const PATH_COMMAND = /([MLC])([\d\s.,e+-]+)/gi;
const AXIS_OF_LINE = /\bv-referenceline-(\w+)/;

/** The record of the plot. What it holds is described only when it is asked for. */
function describePlot(picture: Picture): PlotRecord {
  const bound = picture.boxOf(picture.find('.v-m-plot .v-plot-bound'));
  // Without a plot area of some width and height the record has no queries at all, so callers must
  // expect them to be absent.
  if (!bound?.width || !bound.height) {
    return Picture.record('plot');
  }
  const points = new PointRecords(picture, bound);
  const queryOf = <T>(selector: string, describe: (node: SVGGraphicsElement) => T): Query<T> =>
    Picture.query(describe, () => picture.findAll(selector).map(describe));

  return {
    ...Picture.record('plot', bound),
    dataPoints: Picture.query(
      (node) => points.fetchDataPoint(node),
      () => points.fetchDatapointsSeries(),
    ),
    dataLabels: Picture.query(
      (node) => points.fetchDataLabel(node),
      () => points.fetchDataLabelSeries(),
    ),
    dataLines: queryOf('.v-datapoint-group .v-lines', (node) => lineRecord(picture, node)),
    referenceLines: queryOf('.v-referenceline', (node) => referenceRecord(picture, node, bound)),
  };
}

/** A smoothed line gives the points through which its curves run. */
function lineRecord(picture: Picture, node: SVGGraphicsElement): DataLineRecord {
  const { e, f } = picture.matrixOf(node);
  // Several paths are read as one; the move that starts the next path then marks the break.
  const path = Array.from(node.querySelectorAll('path'), (one) => one.getAttribute('d')).join('');
  const context = DataGraphics.getContext<DataContext>(node);
  const points: DataLineRecord['points'] = [];

  for (const [, command, numbers] of path.matchAll(PATH_COMMAND)) {
    // The last pair is the end point of a command, so control points of a curve drop out. With e =
    // 30 and f = 5, "M0,10C5,10,15,20,20,20" gives [30, 15] and [50, 25]. Untrimmed, a trailing
    // space would count as a last number 0.
    const [x, y] = numbers
      .trim()
      .split(/[\s,]+/)
      .slice(-2)
      .map(Number);

    // A pair of nulls parts the pieces of a broken line; the first move needs none.
    if (command.toUpperCase() === 'M' && points.length > 0) {
      points.push([null, null]);
    }
    points.push([x + e, y + f]);
  }
  return {
    name: 'dataLine',
    context: context && { ...context },
    color: DataGraphics.getData<{ color: string }>(node)?.color,
    points,
  };
}

function referenceRecord(
  picture: Picture,
  node: SVGGraphicsElement,
  plot: Box,
): ReferenceLineRecord {
  const axis = AXIS_OF_LINE.exec(node.getAttribute('class') ?? '')?.[1];
  const { value, id } = DataGraphics.getData<{ value: number; id: number }>(node.parentNode) ?? {};
  // Ids are compared together with the axis, so lines of different axes may share an id.
  const label = picture.findAll('.v-referenceline-label').find((one) => {
    const line = DataGraphics.getData(one);
    return line?.axis === axis && line?.id === id;
  });

  return {
    ...Picture.record(`referenceLine.${axis}`, picture.boxOf(node), plot),
    value,
    index: id,
    displayText: Picture.textOf(label),
  };
}

export default describePlot;
