/*
 * Lets the pointer work on a whole group of a tree map through its name. Each handler takes the
 * label element from the event, groupOf finds the layout item behind it, and leavesOf turns that
 * item into the data point ids to highlight or select. One set of lines in the chart is shared by
 * all groups, so framing a group moves the lines away from the one before, and clean only hides
 * them.
 */
import type Selection from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import pointerInUse from '../../../../framework/common/util/pointerInUse.ts';
import type { LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { TreeItem } from '../../../components/plots/treemap/DataHandler.ts';
import AxisLabels from '../axis/AxisLabels.ts';
import DataPointNodes from '../DataPointNodes.ts';
import Outlines from '../lasso/Outlines.ts';
import selectGroup from '../selectGroup.ts';

const { ITEM, FRAME } = Constants.CSS.CLASS.TREE_MAP;
const FRAME_WIDTH = { hovered: 1, pressed: 2 };

/** The name of a group of a tree map frames the group and highlights its leaves; a click selects them. */
export class TreeMapLabelHandler {
  /** The rows for all charts run first: they end what else was hovered. */
  hover(event: LogicalEvent<'hover'>, service: InteractionService): void {
    const label = event.data.currentTarget!;
    const group = groupOf(label, service);

    service.fireEvent(event, true);
    // Without a group, because labels may not select or none matches, only the rows for all charts
    // take effect.
    if (group) {
      service.fireEvent('processUnhighlight');
      frame(label, FRAME_WIDTH.hovered, service);
      service.fireEvent('processHighlight', { targets: leavesOf(group) });
    }
  }

  /** The rows for all charts time the rest of a finger, which may begin a lasso here. */
  press(event: LogicalEvent<'down'>, service: InteractionService): void {
    const label = event.data.currentTarget!;

    service.fireEvent(event, true);
    frame(label, FRAME_WIDTH.pressed, service);
  }

  release({ data }: LogicalEvent<'up'>, service: InteractionService): void {
    // A finger that lifts hovers over nothing, so its frame goes. A mouse is still there, and the
    // line shrinks from 2 back to 1.
    if (pointerInUse.isFinger()) {
      service.fireEvent('cleanAxisHoverEffect');
    } else {
      frame(data.currentTarget!, FRAME_WIDTH.hovered, service);
    }
  }

  click({ data }: LogicalEvent<'click'>, service: InteractionService): void {
    const group = groupOf(data.currentTarget!, service);

    if (group) {
      selectGroup({ targets: leavesOf(group) }, data, service);
    }
  }

  clean(event: LogicalEvent<'cleanAxisHoverEffect'>, service: InteractionService): void {
    frameOf(service)?.attr('visibility', 'hidden');
    service.fireEvent(event, true);
  }
}

/** Nothing while labels do not select. */
function groupOf(label: Element, service: InteractionService): TreeItem | undefined {
  const id = DataPointNodes.getDataPointId(label.closest(`.${ITEM}`)!);
  // Goes depth first and keeps only items with children, so the name of a leaf never finds a
  // group. If A holds leaf B and group C, the result is A, C.
  const groupsIn = (items: TreeItem[]): TreeItem[] =>
    items.flatMap((item) => (item.children.length > 0 ? [item, ...groupsIn(item.children)] : []));

  return AxisLabels.maySelect(service)
    ? groupsIn(service.getStatusManager().get('treeRect')).find(
        ({ rawdata }) => String(rawdata.dp?.id) === id,
      )
    : undefined;
}

function leavesOf({ children, rawdata }: TreeItem): string[] {
  return children.length > 0 ? children.flatMap(leavesOf) : [String(rawdata.dp?.id)];
}

function frame(label: Element, width: number, service: InteractionService): void {
  const group = groupOf(label, service);
  const lines = frameOf(service);
  if (!group || !lines) {
    return;
  }
  // The layout item has left and top, while the outline is computed from x and y.
  const corners = Outlines.around({ ...group, x: group.left, y: group.top });

  service.setStatus('shadedAxisLabel', label);
  // The lines must not catch the pointer, or they would take its events away from the label.
  lines.attrs({ visibility: 'visible', 'stroke-width': width, 'pointer-events': 'none' });
  // Line n runs from corner n to corner n + 1, so the outline needs one corner more than there are
  // lines: the fourth line ends at corners[4].
  lines.children().forEach((line, side) => {
    const [from, to] = corners.slice(side);
    line.attrs({ x1: from.x, y1: from.y, x2: to.x, y2: to.y });
  });
}

function frameOf(service: InteractionService): Selection | null {
  return service._rootNode.select(`.${FRAME}`);
}

export default TreeMapLabelHandler;
