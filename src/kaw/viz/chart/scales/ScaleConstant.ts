/** The default styles of the scenarios of variance charts: actual, forecast, previous year, plan. */
const ScaleConstant = {
  TYPE_VALUE_SCALE_MEKKO: 'mekko',
  DEFAULTPATTERN: 'pattern',
  DEFAULTPATTERN2: 'pattern2',
  PATTERN_DEFAULT_VALUE: {
    AC: { color: '#323232' },
    FC: { color: '#3F3F3F', pattern: 'hatching', stroke: '#ffffff', strokeWidth: '1px' },
    PY: { color: '#969696' },
    PL: { color: '#ffffff', pattern: 'nonFill', stroke: '#323232', strokeWidth: '1px' },
    pattern: { color: 'black', pattern: 'solid', stroke: 'rgb(187, 189, 191)', strokeWidth: '1px' },
    pattern2: {
      color: 'rgb(50, 50, 50)',
      pattern: 'nonFill',
      stroke: 'rgb(128, 128, 128)',
      strokeWidth: '1px',
    },
  },
} as const;

/**
 * The values of DEFAULTPATTERN and DEFAULTPATTERN2 are also keys of PATTERN_DEFAULT_VALUE, so they
 * must change together. The object is shared and read-only for the type checker alone, so copy a
 * style before altering it.
 */
export default ScaleConstant;
