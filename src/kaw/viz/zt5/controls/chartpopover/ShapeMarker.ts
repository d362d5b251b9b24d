/*
 * Draws a small SVG symbol of a series: a marker shape, on a piece of line where the series is
 * drawn as one. The renderer writes just an empty element, and the drawing is appended to it after
 * rendering, when there is a node to draw into. The properties describe the look, and type decides
 * whether there is a drawing at all.
 */
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import lineDashOf from '../../../chart/components/util/lineDashOf.ts';
import { EffectManager } from '../../../framework/common/effect/EffectManager.ts';
import drawGraph from '../../../framework/common/mark/drawGraph.ts';
import { Selection } from '../../../framework/common/svg/Selection.ts';
import ColorUtils from '../../../framework/common/util/ColorUtils.ts';
import type { LineInfo, Stroke } from './types.ts';

const LINE_WIDTH = 2;

/** The mark of a data point as its legend shows it. Without a type it is empty. */
export class ShapeMarker extends Control {
  static {
    declareClass(this, 'kaw.viz.zt5.controls.chartpopover.ShapeMarker', {
      metadata: {
        library: 'kaw.viz',
        properties: {
          /** The name of a marker shape. */
          type: { type: 'string' },
          color: { type: 'string' },
          markerSize: { type: 'float', defaultValue: 10 },
          /** How the series is drawn; with "line" the marker lies on a piece of its line. */
          showWithLine: { type: 'string' },
          lineInfo: { type: 'object' },
          stroke: { type: 'object' },
          pattern: { type: 'string' },
        },
      },
      renderer: {
        apiVersion: 2,
        render(rm: RendererInterface, marker: ShapeMarker): void {
          rm.openStart('div', marker).attr('aria-hidden', 'true').openEnd().close('div');
        },
      },
    });
  }

  constructor(...args: Arguments<ShapeMarker>) {
    super(...args);
  }

  override onAfterRendering(): void {
    if (this.getType()) {
      this._draw(new Selection(this.getDomRef()!));
    }
  }

  _isShowWithLine(): boolean {
    return this.getShowWithLine() === 'line';
  }

  _draw(root: Selection<HTMLElement>): void {
    const size = this.getMarkerSize();
    const width = this._isShowWithLine() ? 2 * size : size;
    // The origin is put in the middle, so shape and line can both be drawn around 0,0. A size of
    // 10 with a line gives "-10 -5 20 10", without one "-5 -5 10 10".
    const viewBox = `${-width / 2} ${-size / 2} ${width} ${size}`;
    const svg = root.append('svg', { width, height: size, viewBox, overflow: 'visible' });
    const stroke: Stroke | undefined = this.getStroke();
    const effects = new EffectManager();
    const pattern = this.getPattern();
    // a chart tells a hatching by the paint that it has defined for it
    const isPaint = !!pattern && ColorUtils.isLocalReference(pattern);

    // The effects get their place in defs before drawGraph is handed them.
    effects.container(svg.append('defs').node);
    // The line is appended first because SVG paints in document order, which leaves the marker on
    // top.
    if (this._isShowWithLine()) {
      this._drawLine(svg, width);
    }
    // A pattern that is a local reference becomes the fill itself and replaces the colour. Any
    // other pattern goes along as an effect on top of the plain colour. The radius is half the
    // size, so 10 gives 5.
    drawGraph(
      {
        node: svg.append('path', { class: 'v-marker' }).node,
        graphType: this.getType(),
        rx: size / 2,
        ry: size / 2,
        fillColor: isPaint ? pattern : this.getColor(),
        patternEffect: isPaint ? undefined : pattern,
        borderColor: stroke?.color,
        borderWidth: stroke ? 1 : null,
      },
      effects,
    );
  }

  /**
   * Runs across the full width at mid-height: a width of 20 gives "M-10,0H10". Without line info,
   * or without a colour in it, the line takes the marker's colour.
   */
  _drawLine(svg: Selection, width: number): void {
    const { lineColor, lineType }: LineInfo = this.getLineInfo() ?? {};
    const { dash, linecap } = lineDashOf(lineType, LINE_WIDTH);

    svg.append('path', {
      class: 'v-marker-line',
      d: `M${-width / 2},0H${width / 2}`,
      stroke: ColorUtils.safePaint(lineColor ?? this.getColor()),
      'stroke-width': LINE_WIDTH,
      'stroke-dasharray': dash,
      'stroke-linecap': linecap,
    });
  }
}

export default ShapeMarker;
