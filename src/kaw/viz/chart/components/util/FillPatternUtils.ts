import Color from '../../../../base/color/Color.ts';
import Selection from '../../../framework/common/svg/Selection.ts';

const DEFS_ID = 'defs-diagonalHatch';
const REFERENCE = /^url\(#diagonalHatch-([0-9a-f]{6})\)$/;
const STRIPES = 'M2,0L5,0L0,5L0,2L2,0 M7,2L7,5L5,7L2,7L7,2';

/** Fills of diagonal stripes. Each chart has its own patterns, since its picture must stand alone. */
const FillPatternUtils = {
  /** The fill of stripes in this colour. It shows once `patternize` has made its pattern. */
  getPatternId(color: string): string {
    const digits = Color.parse(color)
      .channels()
      .map((channel) => Math.round(channel).toString(16).padStart(2, '0'));
    return `url(#diagonalHatch-${digits.join('')})`;
  },

  /**
   * Makes sure that the chart around the element has the pattern of the colour, or else of the fill, and
   * answers the fill. Any other fill than one of stripes is left alone.
   */
  patternize(color: string | null | undefined, element: Element, fill = ''): string {
    const reference = color ? FillPatternUtils.getPatternId(color) : fill;
    const digits = REFERENCE.exec(reference)?.[1];
    const root = digits && element.closest<SVGElement>('.v-m-root');
    if (!root) {
      return reference;
    }

    const id = `diagonalHatch-${digits}`;
    const childOf = (parent: Selection, wanted: string) =>
      parent.children().find((child) => child.attr('id') === wanted);
    const chart = new Selection(root);
    const defs = childOf(chart, DEFS_ID) ?? chart.append('defs', { id: DEFS_ID });
    if (!childOf(defs, id)) {
      defs
        .append('pattern', { id, patternUnits: 'userSpaceOnUse', width: 7, height: 7 })
        .append('path', { d: STRIPES, fill: `#${digits}`, 'fill-opacity': 1 });
    }
    return reference;
  },
};

export default FillPatternUtils;
