/**
 * Which texts are CSS sizes and colours. They end up in style attributes, so nothing passes that
 * could end a declaration.
 */
import colorKeywords from '../../base/color/colorKeywords.ts';

const UNITS = 'px|em|rem|ex|ch|%|vw|vh|vmin|vmax|cm|mm|in|pt|pc';
const NUMBER = String.raw`[-+]?(\d+(\.\d*)?|\.\d+)`;
const SIZE = new RegExp(String.raw`^(auto|inherit|[-+]?0+(\.0*)?|${NUMBER}(${UNITS}))?$`, 'i');
const SIZE_FUNCTION = /^(calc|min|max|clamp|var)\([^)]/i;

const HEX = /^#([\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})$/i;
const FUNCTION = /^(rgb|hsl)a?\(\s*[-+\d.]+(%|deg)?([\s,/]+[-+\d.]+%?){2,3}\s*\)$/i;
const OTHER_FUNCTION = /^(var|color|color-mix|light-dark|hwb|(ok)?lab|(ok)?lch)\([^)]/i;
const OTHER_NAMES = new Set(['transparent', 'currentcolor', 'inherit', 'rebeccapurple']);

const cssTypes = {
  /** The empty text is a size too: none is set. */
  isSize(text: string): boolean {
    return SIZE.test(text) || (SIZE_FUNCTION.test(text) && isOneCall(text));
  },

  isColor(text: string): boolean {
    const isFunction = FUNCTION.test(text) || (OTHER_FUNCTION.test(text) && isOneCall(text));
    return text === '' || HEX.test(text) || isFunction || isColorName(text.toLowerCase());
  },
};

function isColorName(name: string): boolean {
  return colorKeywords.has(name) || OTHER_NAMES.has(name);
}

/** An open bracket or comment would take in the declarations that follow. */
const OPENING = /[;:{}[\]<>"'\\]|\/\*/;

/** Whether the bracket behind the name of the function is closed at the end, and not before. */
function isOneCall(text: string): boolean {
  let depth = 0;
  const end = [...text].findIndex((character) => {
    depth += character === '(' ? 1 : character === ')' ? -1 : 0;
    return character === ')' && depth === 0;
  });
  return end === text.length - 1 && !OPENING.test(text);
}

export default cssTypes;
