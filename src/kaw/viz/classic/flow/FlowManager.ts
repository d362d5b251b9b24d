import Common from '../impls/Common.ts';
import type { ModuleManifest } from '../manifests/types.ts';
import ManifestRegister from '../manifests/util/ManifestRegister.ts';
import chartTypes from '../manifests/Viz.ts';
import GlobalConstants from '../modules/GlobalConstants.ts';
import Interaction from '../modules/manifests/controller/Interaction.ts';
import DivContainer from '../modules/manifests/DivContainer.ts';
import Tooltip from '../modules/manifests/Tooltip.ts';
import Flow, { type FlowDefinition } from './Flow.ts';
import FlowConstant from './FlowConstant.ts';
import DataFilter from './flowModule/DataFilter.ts';

/** The engine's own modules that a flow may have without a chart type of the engine. */
const MODULES = Common(DivContainer, DataFilter.bundle, Interaction, Tooltip);

/** Turns flows into chart types, which are then made like the engine's own. */
const FlowManager = {
  /**
   * The author's own element is a module: its definition names the class as `fn`, which derives from
   * ExtensionGraphic, with the feeds, the properties and the events. One of the engine's needs only its id.
   */
  createElement(definition: ModuleManifest): ModuleManifest {
    return { type: GlobalConstants.Type.Chart, feeds: [], ...definition };
  },

  createFlow(definition?: FlowDefinition): Flow {
    return new Flow(definition, definition?.type || FlowConstant.CONST_DEFAULT_TYPE);
  },

  /** An id that is taken keeps its first meaning. */
  register({ elements, flowManifest }: Flow): void {
    // an element without a class of its own is one of the engine's
    const own = Object.values(elements).filter(({ fn }) => fn);

    ManifestRegister.register(MODULES);
    ManifestRegister.register({ viz: [flowManifest!], module: own, feeds: [] });
  },

  /** The modules stay, for other flows may have them too. */
  unregister(chartType: string): void {
    chartTypes.unregister(chartType);
  },
};

export default FlowManager;
