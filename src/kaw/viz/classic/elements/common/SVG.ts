import FrameworkSVG from '../../../framework/common/util/SVG.ts';

const { create, getTransformToElement } = FrameworkSVG;

/** Bare SVG elements, and the way from the coordinates of one to those of another. */
export default { create, getTransformToElement };
