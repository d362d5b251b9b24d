/*
 * Counts the nodes of each lane by state, and adds up such counts for lanes under one header. Both
 * go through sumOf, so a result has one entry for each of the listed states, in that order and
 * with 0 where there is none. PlannedNegative is not listed and is turned into Negative before the
 * sum.
 */
import type { ProcessFlowNodeState } from '../../library.ts';
import type { ProcessFlowLaneHeader } from '../../ProcessFlowLaneHeader.ts';
import type { ElementsById } from './describeNodes.ts';

/** How many nodes of a lane have a state. */
export interface LaneState {
  state: ProcessFlowNodeState;
  value: number;
}

const STATES = ['Positive', 'Negative', 'Neutral', 'Planned', 'Critical'] as const;

const laneStates = {
  /** In highlighted mode only highlighted nodes count. */
  count(
    elements: ElementsById,
    lanes: readonly ProcessFlowLaneHeader[],
    isHighlightedMode: boolean,
  ): void {
    for (const lane of lanes) {
      const counted = Object.values(elements).filter(
        ({ node }) =>
          node.getLaneId() === lane.getLaneId() &&
          (!isHighlightedMode || node._getDisplayState().includes('Highlighted')),
      );
      // Each node counts as 1: Positive, PlannedNegative and null give Positive 1, Negative 1,
      // Neutral 1 and 0 for the rest.
      const states = sumOf(counted.map(({ state }) => ({ state: slotOf(state), value: 1 })));
      lane._setCountedState(states);
    }
  },

  /** Of lanes that show one header. */
  merge: (lists: readonly (readonly LaneState[] | null)[]): LaneState[] =>
    sumOf(
      lists
        .flatMap((list) => list ?? [])
        .map(({ state, value }) => ({
          state: state === 'PlannedNegative' ? 'Negative' : state,
          value,
        })),
    ),
};

export default laneStates;

/**
 * Entries with a state outside the list drop out of the sum, so callers have to map them first.
 */
function sumOf(entries: readonly LaneState[]): LaneState[] {
  return STATES.map((state) => ({
    state,
    value: entries.reduce((sum, entry) => sum + (entry.state === state ? entry.value : 0), 0),
  }));
}

function slotOf(state: ProcessFlowNodeState | null): ProcessFlowNodeState {
  if (state === 'PlannedNegative') {
    return 'Negative';
  }
  // No state, or one that is not listed, counts as Neutral, so that no counted node is lost.
  return STATES.find((one) => one === state) ?? 'Neutral';
}
