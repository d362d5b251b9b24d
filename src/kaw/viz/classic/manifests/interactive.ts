import Common from '../impls/Common.ts';
import Interaction from '../modules/manifests/controller/Interaction.ts';
import Tooltip from '../modules/manifests/Tooltip.ts';
import type { ModuleNode } from './types.ts';

/** What answers the user in the frames of charts, below their roots. */
const modules: Record<string, ModuleNode> = {
  interaction: {
    id: 'kaw.viz.modules.controller.interaction',
    configure: { propertyCategory: 'interaction' },
  },
  tooltip: {
    id: 'kaw.viz.chart.elements.Tooltip',
    configure: { propertyCategory: 'tooltip' },
  },
};

export default { modules, bundle: Common(Interaction, Tooltip) };
