import type { ModuleNode, VizManifest } from '../manifests/types.ts';

/** The frame of a flow's chart type: a container around another one, with the place of the plot in that. */

const center = { position: 'center', priority: 5 };

function createTemplate(container: string, propertyCategory: string): VizManifest {
  const plot: ModuleNode = {
    id: '',
    configure: { propertyCategory: '', properties: { layout: center } },
  };
  const main = { id: container, configure: { properties: { layout: center } }, modules: { plot } };

  return {
    id: '',
    name: '',
    modules: {
      root: {
        id: container,
        configure: { propertyCategory },
        modules: { layout: { id: 'kaw.viz.modules.layout.dock' }, main },
      },
    },
  };
}

const ofElements = () => createTemplate('kaw.viz.modules.divcontainer', 'root');
const ofSVG = () => createTemplate('kaw.viz.modules.rootContainer', 'general');

/** By the type of the flow. Each call gives a new one. */
const flowTemplates: Readonly<Record<string, () => VizManifest>> = {
  DIV: ofElements,
  BorderDIVFlow: ofElements,
  SVG: ofSVG,
  BorderSVGFlow: ofSVG,
};

export default flowTemplates;
