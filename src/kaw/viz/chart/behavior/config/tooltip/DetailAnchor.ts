import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import type { InteractionService } from '../../../../framework/interaction/InteractionService.ts';
import HitTestUtils from '../../../components/util/HitTestUtils.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import DataPointNodes from '../DataPointNodes.ts';
import SelectionUtil from '../SelectionUtil.ts';
import type { Graphic } from './buildEventGraphicInfo.ts';

export interface Anchor {
  /** Null where the point is out of sight. */
  node: Element | null;
  graphic?: Graphic;
}

const LAYER = 'detailAnchor';

/** What an application can show the details of a point beside. */
const DetailAnchor = {
  /** Without a target it is the newest selected point that is in sight. */
  find(target: Element | string | number | null, service: InteractionService): Anchor {
    if (service.isBigDataMode() && !(target instanceof Element)) {
      const ids = target === null ? service.getStatus('selectedDataPoints') : [target];
      return drawStandIn(ids ?? [], service);
    }
    const node =
      target === null
        ? SelectionUtil.firstVisibleSelected(service)
        : DataPointNodes.nodesOf(target instanceof Element ? target : String(target), service)[0];

    return {
      node: node && SelectionUtil.isInView(node, service) ? node : null,
      graphic: DataGraphics.getData<Graphic>(node),
    };
  },
};

export default DetailAnchor;

/** An invisible rectangle takes the place of a point that has no node. */
function drawStandIn(ids: readonly (string | number)[], service: InteractionService): Anchor {
  const plot = service.getPlot();
  if (!plot) {
    return { node: null };
  }
  const scrolled = plot.getOffset();
  const inSight = { x: -scrolled.x, y: -scrolled.y, ...plot.getSize() };

  for (const id of ids) {
    const info = plot.mappingDataPointInfo(id);
    const box = info?.position && plot._getMarkBox(info.position);

    if (box && HitTestUtils.intersects(inSight, box)) {
      const { graphic, seriesIndex } = info;
      const layer = service._getActionLayer().clear(LAYER);
      const model = layer.createLayer(LAYER, BehaviorUtil.getPlotOrigin(service));

      model.addRect({ ...box, fill: 'transparent', opacity: 0, pointerEvent: 'none' });
      const type = plot.getDataPointShape(seriesIndex ?? 0);
      return { node: layer.drawLayer(model) ?? null, graphic: { ...graphic, type, seriesIndex } };
    }
  }
  return { node: null };
}
