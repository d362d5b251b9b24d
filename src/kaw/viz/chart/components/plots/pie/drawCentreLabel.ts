/*
 * Builds one text element with up to two lines, a name above a share, stacked around the origin of
 * the group it is given. The plot's highlight settings decide which lines show and how they are
 * styled, while the highlight supplies the context, the angle and a last-resort colour. Heights
 * are settled before anything is written, because the place of each line depends on both.
 */
import type { DataContext } from '../../../../framework/chartmodel/types.ts';
import FormatManager from '../../../../framework/common/format/FormatManager.ts';
import isShareCode from '../../../../framework/common/format/isShareCode.ts';
import type Selection from '../../../../framework/common/svg/Selection.ts';
import NameColorUtils from '../../../../framework/common/util/NameColorUtils.ts';
import ContextUtil from '../../util/ContextUtil.ts';
import StyleUtils, { type TextStyle } from '../../util/StyleUtils.ts';
import TextUtils from '../../util/TextUtils.ts';
import type PiePlot from '../PiePlot.ts';

/** The slices of a donut that stand out. */
export interface Highlight {
  context: DataContext;
  /** Of all of them together. */
  angle: number;
  /** Of the first. */
  color: string | null;
}

interface Line {
  visible?: boolean;
  style?: TextStyle;
}

interface Settings {
  centerName?: Line;
  centerValue?: Line;
  contextInfos?: { ctx?: DataContext; paras?: { color?: string } }[] | null;
}

/** Of the hole's diameter, since no line lies on it. */
const USABLE_SHARE = 0.85;
const LINE_GAP = 6;
const DEFAULT_HALF_HEIGHT = 10;

/** Writes the name and the share of the highlighted slices into the hole. Only the name is cut. */
function drawCentreLabel(plot: PiePlot, group: Selection, highlight: Highlight): void {
  const { centerName, centerValue, contextInfos } = plot._properties.get<Settings>('highlight');
  const info = contextInfos?.find?.(({ ctx }) => ContextUtil.equalCtx(ctx, highlight.context));
  const [name, value] = [centerName, centerValue].map(halfHeightOf);
  const text = group.append('text', { 'text-anchor': plot._runtime.envManager().textAnchor() });

  const write = (line: Line | undefined, className: string, content: string, y: number) => {
    if (!line?.visible) {
      return;
    }
    const { color, fontFamily, fontSize, fontWeight, fontStyle } = line.style ?? {};
    // The line's own colour wins, then the one configured for this very context, then that of the
    // first slice.
    const fillColor = NameColorUtils.convertColor(color || info?.paras?.color || highlight.color);
    // The measured width gives x, so that text starting there is centred on 0; it must be measured
    // with the same font that is set below.
    const { width } = TextUtils.fastMeasure(content, fontSize, fontWeight, fontFamily);

    text
      .append('tspan', { class: className, x: -width / 2, y })
      .styles({
        fill: plot._effectManager.register({ fillColor }),
        'font-family': fontFamily,
        'font-size': fontSize,
        'font-weight': fontWeight,
        'font-style': fontStyle,
      })
      .text(content);
  };

  const label = ContextUtil.getDisplayValueOfContext(
    highlight.context,
    plot._data?.color?.metaData,
  );
  // An inner radius of 100 leaves 170 for the name.
  const room = 2 * plot._innerRadius * USABLE_SHARE;
  const css = StyleUtils.convertToCss(centerName?.style ?? {});
  const shortened = TextUtils.ellipsis(String(label), null, room, css);

  // Half heights of 10 and 15 make a block of 20 + 6 + 30 = 56, from -28 to 28, so the baselines
  // are -8 and 28. A hidden line counts as 0, though half the gap stays.
  write(centerName, 'v-donut-centername', shortened, name - value - LINE_GAP / 2);
  write(
    centerValue,
    'v-donut-centervalue',
    shareText(plot, highlight),
    name + value + LINE_GAP / 2,
  );
}

function halfHeightOf(line: Line | undefined): number {
  // A font size that is absent, unreadable or zero falls back to the default half height.
  return line?.visible
    ? Number.parseFloat(line.style?.fontSize ?? '') / 2 || DEFAULT_HALF_HEIGHT
    : 0;
}

/** The format of the labels goes before that of the measure. */
function shareText({ _properties, _data }: PiePlot, { angle }: Highlight): string {
  const share = angle / (2 * Math.PI);
  const measure = _data?.size?.metaData[0];
  const own: unknown = measure?.formatString;
  const isPercentage = _properties.get('dataLabel.type') === 'percentage';
  // Where the measure has a list of formats, its second entry serves percentage labels; otherwise
  // its setting is passed on as it stands.
  const format =
    _properties.get('dataLabel.formatString') ||
    (Array.isArray(own) && isPercentage ? own[1] : own);
  const pattern = FormatManager.getFirstFormatPattern(format, { key: measure?.id, value: share });

  // What is formatted is a fraction, such as 0.25 for a quarter circle, so a pattern that
  // isShareCode rejects gives way to a percentage pattern.
  const suitable = isShareCode(pattern) ? pattern : FormatManager.getPercentagePattern(1);

  return String(FormatManager.format(share, suitable));
}

export default drawCentreLabel;
