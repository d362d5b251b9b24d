import type { DataContext } from '../../../framework/chartmodel/types.ts';
import type EffectManager from '../../../framework/common/effect/EffectManager.ts';
import type SemanticManager from '../../../framework/common/semantic/SemanticManager.ts';
import Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type { NodeData } from '../plots/types.ts';
import type { LineConfig, LineOperations } from '../renderers/LineRenderer.ts';
import type { DrawnPoint, DrawnPoints } from '../renderers/SeriesRenderer.ts';
import type { CustomLineRenderer } from './LineRendererUtil.ts';
import lineDashOf from './lineDashOf.ts';

/** With the id of its data point in the model. */
export type LinePoint = [x: number, y: number] & { id?: number };

export interface LineSegment {
  points: LinePoint[];
  /** A paint of the effect manager. */
  color: string;
  type: string;
}

export interface LineStyle {
  /** A paint of the effect manager. */
  color: string;
  lineWidth: number;
  lineType?: string;
}

export interface SegmentRules {
  semantics: SemanticManager;
  effects: EffectManager;
  /** For the pieces that no rule styles. */
  style: Pick<LineStyle, 'color' | 'lineType'>;
  /** Otherwise the pattern of a broken line begins anew at each point. */
  keepDashRuns: boolean;
}

export interface LineRequest extends SegmentRules {
  style: LineStyle;
  /** What all points of the series share. */
  context?: DataContext | null;
  isHorizontal: boolean;
  /** One path for the whole series, which no rule styles piece by piece. */
  isSimplified: boolean;
  custom?: CustomLineRenderer;
  operations: LineOperations;
}

const { LINES_GROUP } = Constants.CSS.CLASS;
const { SOLID } = Constants.LINE_TYPE;

/** Turns the drawn points of a series into its line. */
const LineSeriesUtil = {
  /** The group of the lines lies beneath the markers, and holds the line's colour and width. */
  drawLine(group: SVGGElement, points: DrawnPoints, request: LineRequest): void {
    const { custom, operations, context: ctx } = request;
    const lines = new Selection(group).insert('g', group.firstChild, { class: LINES_GROUP }).node;

    for (const config of configsOf(points, request)) {
      const own = custom?.(Object.assign(config, { ctx }), operations);
      lines.appendChild(own || operations.renderer(config));
    }
    describe(lines, request);
  },

  /** False where the line has to be drawn anew. */
  updateLine(group: SVGGElement, points: DrawnPoints, request: LineRequest): boolean {
    const lines = new Selection(group).child(LINES_GROUP);
    const paths = lines?.children<SVGElement>() ?? [];
    const configs = configsOf(points, request);

    if (!lines || request.custom || paths.length !== configs.length) {
      return false;
    }
    paths.forEach(({ node }, index) => {
      request.operations.update(node, configs[index]);
    });
    describe(lines.node, request);
    return true;
  },

  /** Gives the data of each node the ids of the points to which its line leads. */
  linkLine(points: DrawnPoints): void {
    points.forEach((point, index) => {
      const data = DataGraphics.getData<NodeData>(point?.dataPoint);
      const [before, after] = [points[index - 1], points[index + 1]];

      if (data) {
        data.prev = isJoined(before, point) ? before?.dpConfig.dataId : undefined;
        data.next = isJoined(point, after) ? after?.dpConfig.dataId : undefined;
      }
    });
  },

  /** A line ends at each gap; where its style changes, the next segment begins at the same point. */
  buildLineSegments(points: DrawnPoints, rules: SegmentRules): LineSegment[] {
    const segments: LineSegment[] = [];
    const styleOf = pieceStyles(rules);
    let open: LineSegment | undefined;

    for (let index = 1; index < points.length; index++) {
      const [from, to] = [points[index - 1], points[index]];
      if (!from || !to || !isJoined(from, to)) {
        open = undefined;
        continue;
      }
      const { color, type } = styleOf(from, to);
      const restarts = !rules.keepDashRuns && lineDashOf(type, 1).dash;

      if (open?.color !== color || open.type !== type || restarts) {
        open = { points: [linePointOf(from)], color, type };
        segments.push(open);
      }
      open.points.push(linePointOf(to));
    }
    return segments;
  },

  applySegmentGraphic(
    { points, color, type }: Omit<LineSegment, 'points'> & Pick<LineConfig, 'points'>,
    width: number,
    isHorizontal: boolean,
  ): LineConfig {
    return { points, graphic: { color, width, ...lineDashOf(type, width) }, isHorizontal };
  },

  buildPointsWithGaps(points: DrawnPoints): (LinePoint | null)[] {
    return Array.from(points).flatMap((point, index) => {
      const before = points[index - 1];
      if (!point?.position) {
        return [null];
      }
      return before && !isJoined(before, point) ? [null, linePointOf(point)] : [linePointOf(point)];
    });
  },
};

function configsOf(points: DrawnPoints, request: LineRequest): LineConfig[] {
  const { color, lineType: type = SOLID, lineWidth } = request.style;
  const segments = request.isSimplified
    ? [{ points: LineSeriesUtil.buildPointsWithGaps(points), color, type }]
    : LineSeriesUtil.buildLineSegments(points, request);

  return segments.map((segment) =>
    request.operations.prepare(
      LineSeriesUtil.applySegmentGraphic(segment, lineWidth, request.isHorizontal),
    ),
  );
}

/** Without rules for lines, no piece needs to be looked at. */
function pieceStyles({ semantics, effects, style }: SegmentRules) {
  const plain = { color: style.color, type: style.lineType ?? SOLID };
  if (!semantics.hasDataPointLineStyle()) {
    return () => plain;
  }
  return (...ends: DrawnPoint[]) => {
    const points = ends.map(({ dpConfig }) => dpConfig.rawData?.dp);
    const contexts = points.map((point) => point?.context());
    const additions = points.map((point) => point?.additionCtx());
    const fillColor = semantics.parseSemanticLineColor(contexts, plain.color, additions);

    return {
      color: fillColor === plain.color ? fillColor : effects.register({ fillColor }),
      type: semantics.parseSemanticLineType(contexts, plain.type, additions),
    };
  };
}

function isJoined(from: DrawnPoint | undefined, to: DrawnPoint | undefined): boolean {
  return Boolean(from?.position && to?.position && !to.dpConfig.rawData?._break);
}

function linePointOf({ position: { x, y }, dpConfig }: DrawnPoint): LinePoint {
  const point: LinePoint = [NumberUtils.round(x), NumberUtils.round(y)];
  point.id = dpConfig.dataId;
  return point;
}

function describe(lines: Element, { style, context }: LineRequest): void {
  DataGraphics.setData(lines, { color: style.color, width: style.lineWidth });
  DataGraphics.setDatum(lines, context);
}

export default LineSeriesUtil;
