import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type LayerModel from '../../../../framework/interaction/LayerModel.ts';
import type BasePlot from '../../../components/plots/BasePlot.ts';
import BehaviorUtil from '../BehaviorUtil.ts';

const HOVER = 'bigDataHover';
const SELECTION = 'bigDataSelection';
/** A marker on the edge of the plot is shown whole. */
const OVERHANG = 5;

/** Adds shapes, at their places in the content of the plot. */
type Drawing = (layer: LayerModel, plot: BasePlot) => void;

/** The two groups of the decoration layer that show hover and selection where points have no nodes. */
const BigDataLayers = {
  /** Each replaces what its group held. */
  drawHover(service: InteractionService, drawing: Drawing): void {
    draw(HOVER, service, drawing);
  },

  drawSelection(service: InteractionService, drawing: Drawing): void {
    draw(SELECTION, service, drawing);
  },

  clearHover(service: InteractionService): void {
    if (service.isBigDataMode()) {
      service._getDecorationLayer().clear(HOVER);
    }
  },
};

function draw(id: string, service: InteractionService, drawing: Drawing): void {
  const [decorations, plot] = [service._getDecorationLayer(), BehaviorUtil.mainPlot(service)];

  decorations.clear(id);
  if (plot) {
    const layer = decorations.createLayer(id, BehaviorUtil.getPlotOrigin(service));
    const [{ x, y }, { width, height }] = [plot.getOffset(), plot.getSize()];

    drawing(layer, plot);
    decorations.drawLayer(layer, {
      x: -x - OVERHANG,
      y: -y - OVERHANG,
      width: width + 2 * OVERHANG,
      height: height + 2 * OVERHANG,
    });
  }
}

export default BigDataLayers;
