import Selection from '../../../framework/common/svg/Selection.ts';
import AxisText from '../axis/renderer/AxisText.ts';
import type { Size } from '../contracts.ts';
import type { PointContext } from '../plots/types.ts';
import CellNames, { type NameRenderer, type ValueLook } from '../util/CellNames.ts';
import StyleUtils, { type TextStyle } from '../util/StyleUtils.ts';
import TextUtils from '../util/TextUtils.ts';

export interface CellNameRequest extends ValueLook {
  ctx: PointContext | null | undefined;
  text: string;
  styles: TextStyle;
  dpSize: Size;
  background: string | null | undefined;
  /** What is left of the names that were shortened in this drawing; the renderer adds to it. */
  ellipsisText: string[];
  ellipsisOptions: { reverseDots: boolean };
}

const DOTS = '...';

/** Writes the name of a heat map's cell, unless it is higher than the cell. */
const HeatMapDimensionLabelRenderer: NameRenderer<CellNameRequest> = {
  renderer(request) {
    const { text, dpSize, ellipsisText, ellipsisOptions } = request;
    const font = {
      ...request.styles,
      fontSize: TextUtils.validateFontStyle(request.styles.fontSize),
      fontWeight: TextUtils.validateFontStyle(request.styles.fontWeight),
    };
    if (AxisText.measure(text, font).height > dpSize.height) {
      return null;
    }
    const fill = CellNames.colorOf(font, request.background, request);
    const label = Selection.create('text', AxisText.attributes(font, fill));
    // cells are equally wide, so names that begin alike are cut alike
    const kept = ellipsisText.find((start) => text.startsWith(start));

    if (kept === undefined) {
      const css = StyleUtils.convertToCss(font);
      const options = { ...ellipsisOptions, dropsStumps: true };
      const shown = TextUtils.ellipsis(text, label.node, dpSize.width, css, options);
      if (shown && shown !== text) {
        ellipsisText.push(
          ellipsisOptions.reverseDots ? shown.slice(DOTS.length) : shown.slice(0, -DOTS.length),
        );
      }
    } else if (kept === text.trimEnd()) {
      label.text(text);
    } else {
      label.text(ellipsisOptions.reverseDots ? DOTS + kept : kept + DOTS);
      label.append('title').text(text);
    }
    return label.node;
  },
};

export default HeatMapDimensionLabelRenderer;
