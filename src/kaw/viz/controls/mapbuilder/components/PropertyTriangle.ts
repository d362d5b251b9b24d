/*
 * Creates the small triangle in a section's header and swaps its classes between closed and open.
 * It keeps no state; the element carries it.
 */
import CSSConst from '../../common/constants/CSSConst.ts';
import className from '../../common/utils/className.ts';
import createPart from '../../common/utils/createPart.ts';

type Wrapped = JQuery<HTMLElement>;

const classes = (...names: string[]) =>
  names.map((name) => CSSConst.MAPBUILDER_PREFIX + name).join(' ');
/**
 * The header part is named for what a click would do, so a closed section gets header-expand.
 */
const COLLAPSED = classes('section-collapse', 'header-expand');
const EXPANDED = classes('section-expand', 'header-collapse');

/** Shows whether a section is open. */
export class PropertyTriangle {
  static {
    className(this, 'kaw.viz.controls.geo.compnents.PropertyTriangle');
  }

  /**
   * Starts in the closed look.
   */
  createTriangle(): Wrapped {
    return createPart(COLLAPSED);
  }

  /**
   * Gives the look of a closed section, ready to expand. A missing element is ignored, here and
   * below.
   */
  turnToExpandTriangle(element$?: Wrapped | null): void {
    element$?.removeClass(EXPANDED).addClass(COLLAPSED);
  }

  turnToShrinkTriangle(element$?: Wrapped | null): void {
    element$?.removeClass(COLLAPSED).addClass(EXPANDED);
  }
}
export default PropertyTriangle;
