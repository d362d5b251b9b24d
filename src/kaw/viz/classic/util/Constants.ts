import FrameworkConstants from '../../framework/common/util/Constants.ts';
import GlobalConstants from '../modules/GlobalConstants.ts';

const { Type, RenderTo, TRIGGER } = GlobalConstants;

/** What the parts of the engine agree on beside their modules' constants. */
const Constants = {
  Type,
  RenderTo,

  CSS: {
    CLASS: {
      ...FrameworkConstants.CSS.CLASS,
      /** With the name that a module has in its parent, it is the class of the module's element. */
      MODULEPREFIX: 'v-m-',
    },
  },

  BEHAVIOR: { DEFAULT_BEHAVIOR_ID: 'default', DEFAULT_CHART_TYPE_KEY: '*', TRIGGER },

  /** Whether a billion is shown as "G" or "B". */
  UNITFORMATTYPE: { METRICUNITS: 'MetricUnits', FINANCIALUNITS: 'FinancialUnits' },

  /** How the values of a percentage chart are written. */
  SHARE_PATTERN: '0.0%',

  /** What a layout does when its modules turn out to need other sizes than they got. */
  LAYOUT_ADJUST_POLICY: { APPROXIMATE: 'approximate', RELAYOUT: 'relayout' },
  /** From a length in the text's unit to pixels. */
  mappings: { e2p: (length: number): number => length * 12 },
};

export default Constants;
