/*
 * Holds the default properties of value axes and category axes, both built on one common part.
 * Other defaults reuse them: scatter plots take the value axis twice, and heat maps take the
 * category axis with its line hidden.
 */
import metrics from '../../layout/metrics.ts';
import labelShadows from './labelShadows.ts';
import textStyle from './textStyle.ts';

const computed = { defaultValue: 0, readonly: true, serializable: false };

/**
 * Spreads are shallow, so a group that an axis declares again replaces the common one whole. That
 * is why each `layout` below spreads common.layout first; without it the value axis would keep
 * only `direction` and lose its four sizes.
 */
const common = {
  visible: true,
  color: '#8c8c8c',
  // `applyAxislineColor` may be a list of flags, which a default of false would turn into one flag
  title: { visible: true, text: null, style: textStyle('12px', 'bold'), applyAxislineColor: null },
  layout: { width: null, height: null, maxWidth: null, maxHeight: null },
};

/** The defaults of each kind of axis. */
const axis = {
  value: {
    ...common,
    axisLine: { visible: false, size: 1 },
    axisTick: { visible: false },
    label: { visible: true, style: textStyle('12px'), formatString: null, unitFormatType: null },
    layout: { ...common.layout, direction: 'bottomUp' },
  },

  category: {
    ...common,
    ...labelShadows,
    axisLine: { visible: true, size: 1 },
    axisTick: { visible: true, shortTickVisible: null },
    label: {
      visible: true,
      style: textStyle('12px'),
      parentStyle: {
        color: null,
        fontFamily: null,
        fontSize: null,
        fontWeight: null,
        fontStyle: null,
      },
      angle: metrics.AXIS.ROTATION_ANGLE,
      rotation: 'auto',
      truncatedLabelRatio: 0.2,
      linesOfWrap: 1,
      hideSubLevels: false,
    },
    labelRenderer: {
      defaultValue: null,
      serializable: false,
      // Anything but a function, such as a string, becomes null, which is also the default.
      set: (value: unknown) => (typeof value === 'function' ? value : null),
    },
    layout: { ...common.layout, categoryWidth: computed, offsetToChart: computed },
  },
};

export default axis;
