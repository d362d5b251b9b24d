import type { LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { Point } from '../../../components/contracts.ts';
import type { DataShape } from '../../../components/plots/combination/DataShapes.ts';
import type { WrapperConfig } from '../../../components/plots/types.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import NormalMode from './NormalMode.ts';

export interface Hit {
  id: string;
  record: WrapperConfig;
  shape: DataShape;
  /** Where its tooltip points: at the pointer, or for a line at the height of its point. */
  point: Point | undefined;
}

/** Finds the data point under the pointer, where points have no nodes. */
const BigDataHits = {
  /** A line's point goes before the bar beneath it. */
  at({ data }: LogicalEvent<'hover' | 'click'>, service: InteractionService): Hit | undefined {
    const place = BehaviorUtil.getPlotPoint(data, service);

    for (const record of BehaviorUtil.mainPlot(service)?.hitTest(place, true) ?? []) {
      const id = String(record.dataId);
      const shape = NormalMode.shapeOf(service, id);
      const lift = shape === 'line' ? record.data.translate[1] - place.top : 0;

      if (shape) {
        return {
          id,
          record,
          shape,
          point: data.point && { ...data.point, y: data.point.y + lift },
        };
      }
    }
    return undefined;
  },
};

export default BigDataHits;
