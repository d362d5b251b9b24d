/** Colours under names of the application's choice, shared by all charts. */
import colorKeywords from '../../../../base/color/colorKeywords.ts';

const colorForm = /^(#[\da-f]{6}|#[\da-f]{3}|(rgb|hsl)a? *\([^)]*\))$/;

/** What is not to be seen must not turn black; backgrounds are transparent by default. */
const noPaint = /^(transparent|none)$/i;

let namedColors: Map<string, string | null> | undefined;

const NameColorUtils = {
  /** Adds names. From the first call on, what is neither a name nor a colour is drawn black. */
  register(colors: Record<string, string | null>) {
    namedColors = new Map([...(namedColors ?? []), ...Object.entries(colors ?? {})]);
    return this;
  },

  isCssColor(color: unknown): color is string {
    return typeof color === 'string' && isColor(color);
  },

  /** The colour to draw with. */
  convertColor<T extends string | null | undefined>(color: T): T | string {
    return namedColors ? NameColorUtils.resolveColor(color) : color;
  },

  /** The colour of the name, or the colour itself; black for what is neither. */
  resolveColor<T extends string | null | undefined>(color: T): T | string {
    const text = String(color);
    return namedColors?.get(text) || (isColor(text) || noPaint.test(text) ? color : '#000000');
  },
};

function isColor(text: string): boolean {
  const plain = text.trim().toLowerCase();
  return colorForm.test(plain) || colorKeywords.has(plain);
}

export default NameColorUtils;
