/*
 * Draws up to two callouts in a strip to the left of or above a plot, and joins each text to its
 * data point with dashed lines. Layout comes first: `getPreferredSize` chooses the callouts and
 * reserves room for them. `render` only empties the strip, since the points must be drawn before
 * they can be located. `postRender` then sets up a clipped group, and `update` fills it, again
 * whenever the plot moves. Measures run along or across the strip, so one code path serves both
 * positions.
 */
import DataPointIterator from '../../../framework/chartmodel/DataPointIterator.ts';
import type { DataContext } from '../../../framework/chartmodel/types.ts';
import UnitFormat from '../../../framework/common/format/UnitFormat.ts';
import LangManager from '../../../framework/common/lang/LangManager.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import ColorUtils from '../../../framework/common/util/ColorUtils.ts';
import guid from '../../../framework/common/util/guid.ts';
import SVG from '../../../framework/common/util/SVG.ts';
import metrics from '../../layout/metrics.ts';
import type { ChartData } from '../../views/ChartData.ts';
import AxisText from '../axis/renderer/AxisText.ts';
import BaseComponent, { type ComponentOptions } from '../BaseComponent.ts';
import type { Box, Callouts, Point, Size } from '../contracts.ts';
import DrawnPoint from '../datalabels/DrawnPoint.ts';
import type { TextStyle } from '../util/StyleUtils.ts';
import TextUtils from '../util/TextUtils.ts';
import separateCallouts from './separateCallouts.ts';

export interface CalloutOptions extends ComponentOptions {
  position: 'left' | 'top';
  /** Of a plot of columns or bars, whose ends are pointed at. Other marks are met in their middle. */
  barDirection?: 'horizontal' | 'vertical';
}

interface Callout {
  /**
   * Matched as a string against the ids of the drawn points, so the callout finds its point again
   * after each redraw.
   */
  dpId: number;
  text: string;
  /**
   * Its x and y are the offset of the text's box from the point where the text is placed; `_draw`
   * subtracts them.
   */
  textMeasure: Box;
}

/** The directions along the strip and across it. */
const GEOMETRY = {
  left: { along: 'y', occupy: 'height', across: 'x', prefer: 'width' },
  top: { along: 'x', occupy: 'width', across: 'y', prefer: 'height' },
} as const;

/**
 * `separateCallouts` moves texts apart only when there are exactly two, so a higher number would
 * need another way to separate them.
 */
const MOST = 2;
const DASHES = '2,2';
const { LINE_EXTENT, LABEL_GAP, LABEL_MARGIN } = metrics.CALLOUT;

/** A strip beside the plot with the values of chosen data points, each tied to its point by a line. */
export class CalloutContainer extends BaseComponent<ChartData, CalloutOptions> implements Callouts {
  /** Chosen when the preferred size is asked for. */
  _callouts: Callout[] = [];
  private readonly _geometry = GEOMETRY[this._options.position];
  /**
   * Unique for each container, so that the clip reference of one strip cannot pick up the path of
   * another.
   */
  private readonly _clipId = `callout_clipPath${guid()}`;
  private _main: Selection | undefined;
  /** Where the plot begins, across the strip. An axis may lie between them. */
  private _plotStart = 0;

  /**
   * Without any callout both sides are zero and the strip takes no room. Otherwise it claims the
   * full length along the plot.
   */
  override getPreferredSize(available: Size): Size {
    const { occupy, prefer } = this._geometry;
    const size = { width: 0, height: 0 };

    this._callouts = this._choose(available);
    if (this._callouts.length > 0) {
      const widest = Math.max(...this._callouts.map(({ textMeasure }) => textMeasure[prefer]));
      size[occupy] = available[occupy];
      // A widest text of 30 with a margin of 4 and a line extent of 10 asks for 44.
      size[prefer] = widest + LABEL_MARGIN + LINE_EXTENT;
    }
    return size;
  }

  /** The callouts follow once the plot is drawn. */
  override render(selection: Selection): void {
    super.render(selection.empty());
    // Until `postRender` makes a new group, `update` finds none and returns, so nothing is drawn
    // against an outdated plot.
    this._main = undefined;
  }

  /**
   * Needs the plot already drawn, the callouts chosen and this component's own size set. The size
   * given here is that of the plot.
   */
  postRender(plot: Selection | null, size: Size): void {
    const strip = this._parent;
    if (!strip || !plot || this._callouts.length === 0 || !this.isVisible()) {
      return;
    }
    const { across, prefer } = this._geometry;
    const id = this._clipId;

    // Both translations are taken in the same way, so their difference is the plot's place as seen
    // from the strip.
    this._plotStart = SVG.translationOf(plot.node)[across] - SVG.translationOf(strip.node)[across];
    // The clip reaches across the strip, any axis between and the whole plot, so the lines can run
    // to their points. Along the strip it keeps to the strip's own length.
    strip
      .empty()
      .append('clipPath', { id })
      .append('rect', { ...this._size, [prefer]: this._plotStart + size[prefer] });
    // The lines lie over the plot and would otherwise catch the pointer there.
    this._main = strip.append('g', { 'clip-path': `url(#${id})`, 'pointer-events': 'none' });
    this.update();
  }

  /** Draws the callouts of the data points that are in sight, after a zoom or a scroll as well. */
  update(): void {
    const [main, strip] = [this._main?.empty(), this._parent?.node];
    const area = strip?.parentElement;
    if (!main || !strip || !area) {
      return;
    }
    const origin = SVG.translationOf(strip);
    const { along, occupy } = this._geometry;
    const total = this._size[occupy];
    // lines may draw their points outside the plot's node
    const drawn = DrawnPoint.allIn(area, area, this._data?.rawData.dataModel);
    // A callout is left out while its point is not drawn or lies beyond either end of the strip.
    // It stays in `_callouts` and can return with the next update.
    const shown = this._callouts.flatMap((callout) => {
      const point = drawn.find(({ id }) => id === String(callout.dpId));
      const target = point && this._targetOf(point, origin);
      const length = callout.textMeasure[occupy];

      // Centred on the point, a text may still stick out: a target at 10 with a length of 30
      // starts at -5.
      return target && target[along] >= 0 && target[along] <= total
        ? { callout, target, length, start: target[along] - length / 2 }
        : [];
    });

    // Changes each `start` in place, so it has to run before the loop reads them.
    separateCallouts(shown, total, LABEL_GAP);
    for (const { callout, target, start } of shown) {
      this._draw(main.append('g', { class: 'v-callout' }), callout, start, target);
    }
  }

  /** The first of the selected data points whose texts fit. */
  private _choose(available: Size): Callout[] {
    const { occupy, prefer } = this._geometry;
    const definitions = this._properties.get(this._options.position);
    const { fontSize, fontWeight, fontFamily, fontStyle } = this._style();
    const chosen: Callout[] = [];
    // Each chosen text uses up its length and a gap. With room for 100, a text of 30 and a gap of
    // 4 leave 66 for the next.
    let room = available[occupy] - LINE_EXTENT;
    const isOpen = () => chosen.length < MOST && room > 0;

    for (const definition of Array.isArray(definitions) ? definitions : []) {
      if (!this._data || !isOpen()) {
        break;
      }
      const { dataModel } = this._data.rawData;

      new DataPointIterator(definition?.dataContext, dataModel).iterateDataPoints((point) => {
        const text = this._textOf(point.context());
        const box = TextUtils.fastMeasure(text, fontSize, fontWeight, fontFamily, null, fontStyle);

        // A text that does not fit is passed over, and a later, shorter one may still be taken.
        if (box[prefer] <= available[prefer] - LINE_EXTENT && box[occupy] <= room) {
          chosen.push({ dpId: point.id, text, textMeasure: box });
          room -= box[occupy] + LABEL_GAP;
        }
        // Tells the iterator whether more points are wanted; the outer loop makes the same test
        // before the next definition.
        return isOpen();
      });
    }
    return chosen;
  }

  private _textOf(context: DataContext): string {
    const measure = context.measureNames ?? '';
    const units = this._runtime.statusManager().get<Record<string, string>>('data.unit') ?? {};
    const text = UnitFormat.format(
      context[measure],
      this._properties.get('label.formatString'),
      this._properties.get<string | null>('label.unitFormatType'),
      UnitFormat.SUPPORT_CUSTOM_COMPONENTS.DATALABEL,
    );

    if (text === null) {
      return LangManager.get('IDS_ISNOVALUE');
    }
    // Only the object's own keys count, so a measure named "toString" does not get an inherited
    // function as its unit.
    return Object.hasOwn(units, measure) ? `${text} ${units[measure]}` : String(text);
  }

  /** As seen from the strip, which lies at the origin. */
  private _targetOf({ box, value }: DrawnPoint, origin: Point): Point {
    const { barDirection } = this._options;
    // Zero and values that are not numbers count as positive.
    const end = Number(value) < 0 ? 0 : 1;

    // With vertical bars, a box from 40 to 100 is met at 40 for a positive value and at 100 for a
    // negative one, as y grows downwards.
    return {
      x: box.x - origin.x + box.width * (barDirection === 'horizontal' ? end : 0.5),
      y: box.y - origin.y + box.height * (barDirection === 'vertical' ? 1 - end : 0.5),
    };
  }

  /** The line leaves the middle of the text, and then runs straight. It spares an axis, whose texts it would strike. */
  private _draw(group: Selection, callout: Callout, start: number, target: Point): void {
    const { along, across, occupy, prefer } = this._geometry;
    const { text, textMeasure: box } = callout;
    const edge = this._size[prefer];
    const textEnd = edge - LINE_EXTENT - LABEL_MARGIN;
    // Corners are pairs of across and along. This piece slants when the text was moved away from
    // its point's height or column.
    const bend = [
      [edge - LINE_EXTENT, start + box[occupy] / 2],
      [edge, target[along]],
    ];
    // Starts at the plot's edge, not at the strip's, which leaves the gap over an axis.
    const straight = [this._plotStart, target[across]].map((at) => [at, target[along]]);
    const style = this._style();
    const stroke =
      this._properties.get<string>('line.color') ||
      this._properties.getDefault<string>('line.color');

    group
      .append('text', {
        [across]: textEnd - box[prefer] - box[across],
        [along]: start - box[along],
        'text-anchor': this._runtime.envManager().textAnchor(),
        ...AxisText.attributes(style, ColorUtils.safePaint(style.color ?? undefined)),
      })
      .text(text);
    for (const corners of [straight, bend]) {
      // Points need x first, so the pairs are turned round for a strip on top: [70, 20] is written
      // as "20,70".
      group.append('polyline', {
        points: corners.map((corner) => (across === 'x' ? corner : corner.reverse())).join(' '),
        stroke: ColorUtils.safePaint(stroke),
        fill: 'none',
        'stroke-dasharray': DASHES,
      });
    }
  }

  private _style(): TextStyle {
    return this._properties.get<TextStyle>('label.style');
  }
}

export default CalloutContainer;
