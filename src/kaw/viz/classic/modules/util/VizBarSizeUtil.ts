const VizBarSizeUtil = {
  /** However many bars there are, each is at least a pixel thick. */
  fixDecimal: (thickness: number): number => (thickness < 2 ? 1 : thickness),
};

export default VizBarSizeUtil;
