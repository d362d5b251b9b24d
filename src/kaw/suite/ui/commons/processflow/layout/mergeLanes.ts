import { ProcessFlowLaneHeader } from '../../ProcessFlowLaneHeader.ts';
import type { ProcessFlowNode } from '../../ProcessFlowNode.ts';
import children from './children.ts';

const { MERGED } = ProcessFlowLaneHeader;

/**
 * A child in the lane of its parent moves to a new lane right after it, and the lanes behind move on.
 * Answers all lanes in their order; those that are new belong to the caller.
 */
function mergeLanes(
  lanes: readonly ProcessFlowLaneHeader[],
  nodes: readonly ProcessFlowNode[],
): ProcessFlowLaneHeader[] {
  closeGaps(lanes);
  const result = [...lanes];
  const laneById = new Map(lanes.map((lane) => [lane.getLaneId(), lane]));
  const nodeById = new Map(nodes.map((node) => [node.getNodeId(), node]));

  const mergedLaneOf = (laneId: string): ProcessFlowLaneHeader | undefined => {
    const id = laneId + MERGED;
    const lane = laneById.get(laneId);
    if (!laneById.has(id) && lane) {
      const merged = lane._createMergedLane();
      const position = merged.getPosition();
      for (const other of result.filter((one) => one.getPosition() >= position)) {
        other._setMergedPosition(other.getPosition() + 1);
      }
      result.splice(position, 0, merged);
      laneById.set(id, merged);
    }
    return laneById.get(id);
  };

  /** Descendants that would return to the lane stay with the child through which they descend. */
  const takeAlong = (laneId: string, node: ProcessFlowNode): void => {
    for (const child of children.idsOf(node).map((id) => nodeById.get(id))) {
      if (child?.getLaneId() === laneId && node.getLaneId() !== laneId) {
        child._setMergedLaneId(node.getLaneId());
        takeAlong(laneId, child);
      }
    }
  };

  for (const node of nodes) {
    for (const child of children.idsOf(node).map((id) => nodeById.get(id))) {
      const laneId = node.getLaneId();
      if (child && child.getLaneId() === laneId && mergedLaneOf(laneId)) {
        child._setMergedLaneId(laneId + MERGED);
      }
      if (child) {
        takeAlong(laneId, child);
      }
    }
  }
  return result;
}

export default mergeLanes;

/** Columns are counted from 0, whatever numbers the lanes have. Two at one position stay there, as a fault. */
function closeGaps(lanes: readonly ProcessFlowLaneHeader[]): void {
  const positions = lanes.map((lane) => lane.getPosition());
  for (const [index, lane] of lanes.entries()) {
    const before = new Set(positions.filter((position) => position < positions[index]));
    if (before.size !== positions[index]) {
      lane._setMergedPosition(before.size);
    }
  }
}
