/** Lets charts take the widths of their texts from the native app, without any document call. */
import Geometry from '../../ui/dom/Geometry.ts';
import TextUtils from '../chart/components/util/TextUtils.ts';
import createMeasuring from '../chart/components/util/text/createMeasuring.ts';
import FontCss from '../chart/components/util/text/FontCss.ts';
import type { TextRuler } from '../chart/components/util/text/TextRuler.ts';

/** Lengths outlive a chart, since asking the app is dear; but the app may run for weeks. */
const lengthsKept = 5000;

/** Texts come in runs of one style. */
let style = readStyle('');

const nativeRuler: TextRuler = {
  length(text, css) {
    style = css === style.css ? style : readStyle(css);
    // the app knows no letter spacing
    const extra = style.spacing && style.spacing * [...text].length;
    return text ? Geometry.textWidth(text, style.font) + extra : 0;
  },

  width(text, size, weight, family) {
    return Geometry.textWidth(text, { size, weight, family });
  },

  release() {},
};

/** Replaces the operations of the text utilities that measure. */
function installTextMeasuring(): void {
  TextUtils.destroy();
  Object.assign(TextUtils, createMeasuring(nativeRuler, lengthsKept));
}

function readStyle(css: string) {
  const spacing = Number.parseFloat(FontCss.valueIn(css, 'letter-spacing') ?? '') || 0;
  return { css, font: FontCss.read(css), spacing };
}

export default installTextMeasuring;
