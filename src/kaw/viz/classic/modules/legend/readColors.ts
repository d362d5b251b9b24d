import LangManager from '../../../framework/common/lang/LangManager.ts';
import type { LabelColumn } from '../../data/types.ts';
import legendLabels from './legendLabels.ts';
import type { LegendLabel, ParsedLegend } from './types.ts';

/** Of the colours or of the shapes alone. */
interface Side extends ParsedLegend {
  hasMeasureNames: boolean;
  /** The names of the measures, of which there is one. */
  isOneMeasure: boolean;
}

/** The items of a legend, and how many shapes go with them. */
export interface ColorItems extends ParsedLegend {
  shapeCount: number;
}

const { crossJoinLegendLabels, legendLabelText, ofMeasures, textOf, toLegendContextPath } =
  legendLabels;
const [MEMBERS, MEASURES] = [' / ', ' - '];

/** An item for each member, measure, or combination of them, that has a colour or shape of its own. */
function readColors(colors: readonly LabelColumn[], shapes: readonly LabelColumn[]): ColorItems {
  const [color, shape] = [readSide(colors), readSide(shapes)];

  return { ...combine(color, shape), shapeCount: shape.labels.length };
}

function combine(color: Side, shape: Side): ParsedLegend {
  if (shape.labels.length === 0) {
    return { title: color.title, labels: color.labels };
  }
  // the name of the only measure tells nobody anything
  if (color.labels.length === 0 || color.isOneMeasure) {
    return { title: shape.title, labels: shape.labels };
  }
  if (shape.isOneMeasure) {
    return { title: color.title, labels: color.labels };
  }
  const separator = color.hasMeasureNames || shape.hasMeasureNames ? MEASURES : MEMBERS;
  return {
    title: `${color.title}${separator}${shape.title}`,
    labels: crossJoinLegendLabels([color.labels, shape.labels], separator),
  };
}

/** The names of the measures can stand before or after the dimensions, or alone. */
function readSide(columns: readonly LabelColumn[]): Side {
  const dimensions = columns.filter(({ type }) => type !== 'MND');
  const place = columns.findLastIndex(({ type }) => type === 'MND');
  const title = dimensions.map(({ col }) => textOf(col.val)).join(MEMBERS);
  const members = labelsOf(dimensions);
  const own = { title, labels: members, hasMeasureNames: place >= 0, isOneMeasure: false };
  if (place < 0) {
    return own;
  }

  const [measures, names] = [ofMeasures(columns[place]), LangManager.get('IDS_DEFAULTMND')];
  if (dimensions.length === 0) {
    return { ...own, title: names, labels: measures, isOneMeasure: measures.length === 1 };
  }
  if (measures.length > 1 && place === 0) {
    const labels = crossJoinLegendLabels([measures, members], MEASURES);
    return { ...own, title: `${names}${MEASURES}${title}`, labels };
  }
  if (measures.length > 1 && place === columns.length - 1) {
    const labels = crossJoinLegendLabels([members, measures], MEASURES);
    return { ...own, title: `${title}${MEASURES}${names}`, labels };
  }
  return own;
}

/** The rows of all dimensions belong together. */
function labelsOf([first, ...others]: readonly LabelColumn[]): LegendLabel[] {
  return (first?.rows ?? []).map((row, index) => {
    const binned = row.dataTransformInfo?.autoBinning;
    // the member that sums up the others has none in later dimensions
    const inner = others.map(({ rows }) => rows[index]).filter((cell) => cell && cell.val !== '');
    const [outermost, ...texts] = [row, ...inner].map(legendLabelText);

    return {
      val: [binned ? `${outermost}(${binned.othersNum})` : outermost, ...texts].join(MEMBERS),
      ctx: { path: toLegendContextPath(row.ctx.path) },
      orignialVal: [row, ...inner].map(({ val }) => textOf(val)),
    };
  });
}

export default readColors;
