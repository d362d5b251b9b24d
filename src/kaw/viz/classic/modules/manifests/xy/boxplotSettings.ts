import type { ModuleManifest } from '../../../manifests/types.ts';
import plotSettings from './plotSettings.ts';

const { formatRules, tooltip } = plotSettings;

/** What both box plots declare. Each box sums up the members of a dimension, and has no axis for others. */
const boxplotSettings = {
  base: 'kaw.viz.modules.xy.base',
  properties: {
    primaryValuesColorPalette: { isExported: false },
    secondaryValuesColorPalette: { isExported: false },
    tooltip,
    formatRules,
  },
  feeds: {
    id: 'xy',
    configure: { secondaryValues: null, axisLabels: { acceptMND: -1, min: 1, max: 1 } },
  },
  css: {},
} satisfies Partial<ModuleManifest>;

export default boxplotSettings;
