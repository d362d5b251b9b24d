import type { TextStyle } from '../../components/util/StyleUtils.ts';

/** The default style of a text, which a template lays its colours and fonts over. */
function textStyle(fontSize: string, fontWeight = 'normal'): TextStyle {
  return {
    color: '#333333',
    fontFamily: "'Open Sans', Arial, Helvetica, sans-serif",
    fontSize,
    fontWeight,
    fontStyle: 'normal',
    letterSpacing: null,
  };
}

export default textStyle;
