import Selection from '../../../framework/common/svg/Selection.ts';
import type { PathPoint } from '../../../framework/common/svg/simplifyPoints.ts';
import ColorUtils from '../../../framework/common/util/ColorUtils.ts';
import SVG, { type PathOptions } from '../../../framework/common/util/SVG.ts';
import type { PointContext } from '../plots/types.ts';

export interface LineConfig extends PathOptions {
  /** For an application's renderer: what all points of the series share. */
  ctx?: PointContext | null;
  graphic?: { color?: string; width?: number; dash?: string; linecap?: string };
  /** Of a piece of a line: the points before and after it, by which a curve is bent. */
  beyond?: readonly [before: PathPoint, after: PathPoint];
}

export interface LineOperations {
  renderer(config: LineConfig): SVGPathElement;
  prepare(config: LineConfig): LineConfig;
  /** A colour or width that is not given stays; dashes and caps that are not given go. */
  update(path: SVGElement, config: LineConfig): void;
}

export interface LineDrawer extends Omit<LineOperations, 'renderer'> {
  (config: LineConfig): SVGPathElement;
  expose: LineOperations;
}

/** A new renderer of lines, which are straight unless another maker of path texts is given. */
function LineRenderer(pathOf: (config: LineConfig) => string = SVG.generatePath): LineDrawer {
  const prepare = (config: LineConfig) => config;

  const renderer = (config: LineConfig) =>
    Selection.create('path', {
      d: pathOf(config),
      fill: 'none',
      'stroke-linejoin': 'round',
      stroke: ColorUtils.safePaint(config.graphic?.color),
      'stroke-width': config.graphic?.width,
      'stroke-dasharray': config.graphic?.dash || null,
      'stroke-linecap': config.graphic?.linecap || null,
    }).node;

  const update = (node: SVGElement, config: LineConfig) => {
    const path = new Selection(node).attr('d', pathOf(config));

    if (config.graphic) {
      const { color, width, dash, linecap } = config.graphic;
      path.attrs({
        stroke: ColorUtils.safePaint(color) || path.attr('stroke'),
        'stroke-width': width ?? path.attr('stroke-width'),
        'stroke-dasharray': dash || null,
        'stroke-linecap': linecap || null,
      });
    }
  };

  return Object.assign(renderer, { prepare, update, expose: { renderer, prepare, update } });
}

export default LineRenderer;
