/** Rules for the small charts of a trellis, whose value axes show few labels. */
const TrellisUtil = {
  /** The end of a value axis that its bars rest on: 0 for the first label, 1 for the last. */
  getTrellisBaseValueIndex(first: number, last: number): 0 | 1 {
    return first < 0 && last <= 0 ? 1 : 0;
  },
};

export default TrellisUtil;
