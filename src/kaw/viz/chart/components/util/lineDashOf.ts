import Constants from '../../../framework/common/util/Constants.ts';

export interface LineDash {
  dash?: string;
  linecap?: 'round';
}

const { DASHED, DOTTED, DOT } = Constants.LINE_TYPE;

/** How a line of this type is broken; empty for a solid one. Dots lie one width apart. */
function lineDashOf(type: string | null | undefined, width: number): LineDash {
  if (type === DOT) {
    return { dash: `0,${2 * width}`, linecap: 'round' };
  }
  return type === DASHED || type === DOTTED ? { dash: Constants.LINE_DASH_TYPE_ARRAY } : {};
}

export default lineDashOf;
