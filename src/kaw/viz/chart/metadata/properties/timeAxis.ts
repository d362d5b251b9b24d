import axis from './axis.ts';
import labelShadows from './labelShadows.ts';

const { visible, color, title, layout, label } = axis.value;
const whole = { defaultValue: null };

/** The defaults of a continuous axis of time. */
const timeAxis = {
  ...labelShadows,
  visible,
  color,
  title,
  layout: { width: layout.width, height: layout.height, maxWidth: null, maxHeight: null },
  axisLine: { visible: true, size: 1 },
  axisTick: { visible: true },
  label: {
    visible: true,
    style: { ...label.style, parentColor: '#666666' },
    showFirstLastDataOnly: false,
    forceToShowFirstLastData: false,
  },
  /** The levels of the data; its times are cut to the finest. */
  levels: ['day', 'month', 'year'],
  /** From one value to the next, in units of the finest level: 10 for readings of every ten minutes. */
  step: 1,
  /** By level: its `formatString` and its `row`. */
  levelConfig: whole,
  /** By "yearmonthday", "yearmonth", "yearquarter", "monthday", "hourminute" or "hourminutesecond". */
  combinationConfig: whole,
  /** With a level as its unit, or "minlevel", labels are that far apart and the chart may scroll. */
  interval: { unit: 'auto', number: 1, keyLabel: null },
  fiscal: whole,
};

export default timeAxis;
