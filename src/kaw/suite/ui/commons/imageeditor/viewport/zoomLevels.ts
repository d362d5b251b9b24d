/** The levels, in percent, that the zoom steps through. */
const MILESTONES = [5, 10, 25, 33, 50, 67, 75, 100, 125, 150, 200, 300, 400, 600, 800];

const zoomLevels = {
  MILESTONES,

  /** The next one that is greater. Beyond the last, the level stays. */
  above: (level: number): number => MILESTONES.find((each) => each > level) ?? level,
  below: (level: number): number => MILESTONES.findLast((each) => each < level) ?? level,

  /** At most two decimals, and never 0. */
  normalise(level: number): number {
    const rounded = Math.round(level * 100) / 100;
    return rounded > 0 ? rounded : 1;
  },
};
export default zoomLevels;
