import type { Box } from '../../../../../ui/dom/Geometry.ts';
import type Selection from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { NodeData } from '../../../components/plots/types.ts';
import AreaRenderer from '../../../components/renderers/AreaRenderer.ts';
import AreaSeriesUtil from '../../../components/util/AreaSeriesUtil.ts';
import Paint from '../Paint.ts';

/** Of the node of an area's point. */
export interface AreaPointData extends NodeData {
  seriesIndex: number;
  itemIndex: number;
  /** On the upper edge; its extent reaches back to the base of the band. */
  position: Box;
  /** With 0 the point is seen only while it is selected or hovered. */
  opacity?: number;
  labelPosition?: 'left' | 'middle' | 'right';
}

const { AREA_GROUP_SELECTED, AREA_POINT_GROUP, AREA_SELECTED, DATAPOINTSELECTED } =
  Constants.CSS.CLASS;
const OPACITY = 0.8;

/** Fills the band between selected neighbours at full strength, over the dimmed area of their series. */
const AreaOverlay = {
  /** Of the points that are marked as selected, beneath them. */
  draw(service: InteractionService): void {
    AreaOverlay.remove(service);

    for (const points of service._rootNode.selectAll(`.${AREA_POINT_GROUP}`)) {
      const runs = runsOf(points.node.querySelectorAll(`.${DATAPOINTSELECTED}`));
      const plot = points.parent();
      if (plot && runs.length > 0) {
        const group = plot.insert('g', points, { class: AREA_GROUP_SELECTED });
        for (const run of runs) {
          drawPiece(service, group, run);
        }
      }
    }
  },

  remove(service: InteractionService): void {
    for (const group of service._rootNode.selectAll(`.${AREA_GROUP_SELECTED}`)) {
      group.remove();
    }
  },

  dataOf(point: Element): AreaPointData {
    return DataGraphics.getData<AreaPointData>(point)!;
  },
};

export default AreaOverlay;

/** Two or more points that follow each other in one series. */
function runsOf(selected: Iterable<Element>): Element[][] {
  const runs: Element[][] = [];
  const points = Array.from(selected, (node) => ({ node, ...AreaOverlay.dataOf(node) })).sort(
    (a, b) => a.seriesIndex - b.seriesIndex || a.itemIndex - b.itemIndex,
  );

  for (const [index, { node, seriesIndex, itemIndex }] of points.entries()) {
    const before = points[index - 1];
    if (before?.seriesIndex === seriesIndex && before.itemIndex === itemIndex - 1) {
      runs.at(-1)!.push(node);
    } else {
      runs.push([node]);
    }
  }
  return runs.filter((run) => run.length > 1);
}

/** In the colour that the area was drawn with, by whichever renderer. */
function drawPiece(service: InteractionService, group: Selection, dataPoints: Element[]): void {
  const points = dataPoints.map(AreaOverlay.dataOf);
  const area = AreaSeriesUtil.findArea(group.parent()!.node, points[0].seriesIndex);
  const drawingEffect = service.getProperties().get<string>('plotArea.drawingEffect');
  const places = points.map(({ position }) => position);
  const piece = group.append('path', {
    class: AREA_SELECTED,
    d: AreaRenderer.outlineOf(places, Boolean(service.isHorizontal())),
    fill: Paint.getColors(service, area, null, { drawingEffect }).defaultColor,
    'fill-opacity': OPACITY,
  });

  DataGraphics.setData(piece.node, { dataPoints });
}
