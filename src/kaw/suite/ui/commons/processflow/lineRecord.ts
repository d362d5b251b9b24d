import type {
  ProcessFlowConnectionState,
  ProcessFlowConnectionType,
  ProcessFlowDisplayState,
  ProcessFlowNodeState,
} from '../library.ts';

/** A part of a line, as the layout writes it into a cell. */
export interface ConnectionData {
  /** The edges of the cell that it joins: "l", "r", "t" and "b". */
  flowLine: string;
  targetNodeState: ProcessFlowNodeState | null;
  displayState: ProcessFlowDisplayState;
  /** Whether the line ends here, before its node. */
  hasArrow: boolean;
}

/** What leads from the middle of a cell to one of its edges. */
export interface LinePart {
  draw: boolean;
  type: ProcessFlowConnectionType | '';
  state: ProcessFlowConnectionState | '';
}

type Edge = 'right' | 'top' | 'left' | 'bottom';

/** All lines of a cell as one. */
export type LineRecord = Record<Edge, LinePart> & { arrow: boolean };

const EDGES: readonly Edge[] = ['right', 'top', 'left', 'bottom'];
const NORMAL: readonly unknown[] = ['Neutral', 'Positive', 'Negative', 'Critical'];
/** The first that one of the lines has counts. */
const BY_RANK: readonly ProcessFlowConnectionState[] = [
  'Selected',
  'Highlighted',
  'Regular',
  'Dimmed',
];

const lineRecord = {
  create(data: readonly ConnectionData[]): LineRecord {
    const parts = EDGES.map((edge) => [edge, partOf(data, edge[0])]);
    const arrow = data.some(({ flowLine, hasArrow }) => hasArrow && flowLine.includes('r'));
    return { ...Object.fromEntries(parts), arrow };
  },

  isHorizontal: ({ left, right, top, bottom }: LineRecord): boolean =>
    left.draw && right.draw && !top.draw && !bottom.draw,

  isVertical: ({ left, right, top, bottom }: LineRecord): boolean =>
    !left.draw && !right.draw && top.draw && bottom.draw,
};

export default lineRecord;

function partOf(data: readonly ConnectionData[], edge: string): LinePart {
  const own = data.filter(({ flowLine }) => flowLine.includes(edge));
  const isNormal = own.some(({ targetNodeState }) => NORMAL.includes(targetNodeState));
  const isPlanned = own.some(({ targetNodeState }) => targetNodeState?.startsWith('Planned'));
  return {
    draw: own.length > 0,
    type: isNormal ? 'Normal' : isPlanned ? 'Planned' : '',
    state:
      BY_RANK.find((state) => own.some(({ displayState }) => displayState.startsWith(state))) ?? '',
  };
}
