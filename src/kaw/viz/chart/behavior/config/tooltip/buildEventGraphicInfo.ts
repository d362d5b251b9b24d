import type { Analysis } from '../../../../framework/common/semantic/styles.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import type { InteractionService } from '../../../../framework/interaction/InteractionService.ts';
import { BaseLinePlot } from '../../../components/plots/BaseLinePlot.ts';

/** By the class of each bar of a bullet: its colour, and the id of its measure. */
export type PartColors = Record<string, { color: string; id?: string }>;

/** What the node of a data point knows of its look. */
export interface Graphic {
  color?: string | null;
  fill?: string | null;
  pattern?: string | null;
  patternFill?: string | null;
  shape?: string;
  type?: string;
  seriesIndex?: number;
  /** Of a bullet: the ids of the measures of its bars. Their colours stand under their classes. */
  actual?: string;
  additional?: string;
  forecast?: string;
}

export interface GraphicInfo {
  color?: string | PartColors;
  pattern?: string;
  shape?: string;
  type?: string;
  lineInfo?: { lineColor?: string; lineType?: string };
  stroke?: { visible: true; color: string };
}

const { BULLET } = Constants.CSS.CLASS;
const PARTS = [
  ['actual', BULLET.actualValues],
  ['additional', BULLET.additionalValues],
  ['forecast', BULLET.forecastValues],
] as const;

/** How a data point looks, for those who draw a marker of it. What it lacks is left out. */
function buildEventGraphicInfo(
  service: InteractionService,
  graphic: Graphic,
  analysis: Analysis | null,
): GraphicInfo {
  const { shape, type } = graphic;
  const properties = service.getProperties();
  const pattern = graphic.patternFill || graphic.pattern;
  const color = graphic.fill || colorOf(graphic);
  const lineInfo = type === 'line' && lineInfoOf(service, graphic, analysis);
  const hasStroke = !!properties.get('plotArea.dataPoint.stroke.visible');

  return {
    ...(pattern && { pattern }),
    ...(color && { color }),
    ...(shape && { shape }),
    ...(type && { type }),
    ...(lineInfo && { lineInfo }),
    ...(hasStroke && {
      stroke: { visible: true, color: properties.get<string>('plotArea.dataPoint.stroke.color') },
    }),
  };
}

export default buildEventGraphicInfo;

/** No single colour stands for a bullet of several bars. */
function colorOf(graphic: Graphic): string | PartColors | null | undefined {
  const parts = PARTS.flatMap(([name, className]) => {
    const color: string | undefined = Reflect.get(graphic, className);
    return color ? [[className, { color, id: graphic[name] }] as const] : [];
  });

  return parts.length > 1 ? Object.fromEntries(parts) : graphic.color;
}

function lineInfoOf(
  service: InteractionService,
  { color, seriesIndex = 0 }: Graphic,
  analysis: Analysis | null,
): GraphicInfo['lineInfo'] {
  const plot = service.getModule('main.plot');
  const series = plot instanceof BaseLinePlot ? plot.getSeriesStyle(seriesIndex) : undefined;
  if (!analysis) {
    return series && { lineColor: series.color, lineType: series.lineType };
  }
  const semantics = service.getSemanticManager();
  const { lineColor, lineType } = analysis.properties;
  const others = semantics.getOthersStyle('color,lineType,lineColor')?.properties;
  const unruled = semantics.isOverrideMode()
    ? others?.lineColor || others?.color || series?.color || '#000000'
    : color;

  return {
    lineColor: lineColor || unruled || undefined,
    lineType: lineType || others?.lineType || series?.lineType,
  };
}
