import type GraphicModel from '../chartmodel/GraphicModel.ts';
import type { ModuleRecords } from '../chartmodel/graphicRecords.ts';
import type { View } from '../core/seams.ts';

/** For each module that the chart has, a function that describes it as it is drawn at that moment. */
export type RenderInfo = { [Name in keyof ModuleRecords]?: () => ModuleRecords[Name] };

/** The drawing of a chart, as the code of a customization sees it. */
const VizRenderInfo = {
  createInfo(model: GraphicModel, view: View | undefined): RenderInfo {
    model.setChartView(view);
    return Object.fromEntries(model.exposedModules().map((name) => [name, model.get(name)]));
  },
};

export default VizRenderInfo;
