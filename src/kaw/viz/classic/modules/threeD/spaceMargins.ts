import type { Size } from '../../../../ui/dom/Geometry.ts';

/** The room that axes need around the box of a plot. */
export interface Margins {
  top: number;
  left: number;
  bottom: number;
  right: number;
}

export interface LeaningAxis {
  /** Of its labels, in degrees between -90 and 90. */
  labelAngle: number;
  /** Its height is how long the labels are. */
  size: Size;
}

/** By how the labels of the three axes lean. The chart is tilted by the angle. */
function spaceMargins(x: LeaningAxis, y: LeaningAxis, z: LeaningAxis, xAngle: number): Margins {
  const [alongX, alongZ] = [x, z].map(({ labelAngle, size: { height } }) => {
    const angle = (Math.abs(labelAngle) * Math.PI) / 180;
    return { across: height * Math.cos(angle), down: height * Math.sin(angle) };
  });
  const isTopView = Math.abs(xAngle) === 90;
  const isStraight = z.labelAngle === 1 && x.labelAngle === 91 && xAngle > 0;
  const isXOnLeft = z.labelAngle <= 1 && x.labelAngle > 0 && !isStraight;
  const [left, right] = isXOnLeft || isTopView ? [alongX, alongZ] : [alongZ, alongX];
  const down = Math.max(alongX.down, alongZ.down);

  return {
    top: isTopView ? down : 0,
    left: Math.max(y.size.width, left.across, isTopView && !isXOnLeft ? alongZ.across : 0),
    bottom: down,
    right: right.across,
  };
}

export default spaceMargins;
