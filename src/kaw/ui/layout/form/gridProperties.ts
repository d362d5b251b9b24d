/** The settings of a form's grid. At XL, a value below 0 (for columns, also 0) follows that of L. */
const int = (defaultValue: number) => ({ type: 'int', defaultValue });

const gridProperties = {
  labelSpanXL: int(-1),
  labelSpanL: int(4),
  labelSpanM: int(2),
  labelSpanS: int(12),
  /** Columns that stay free at the end of a row. */
  emptySpanXL: int(-1),
  emptySpanL: int(0),
  emptySpanM: int(0),
  emptySpanS: int(0),
  /** How many sections stand side by side. */
  columnsXL: int(-1),
  columnsL: int(2),
  columnsM: int(1),
  /** The widths in pixels above which the sizes begin. */
  breakpointXL: int(1440),
  breakpointL: int(1024),
  breakpointM: int(600),
};

export default gridProperties;
