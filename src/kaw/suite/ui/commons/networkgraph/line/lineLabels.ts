/** The texts that stand for a line where it isn't seen. */
import getText from '../../util/getText.ts';
import type { Line } from '../Line.ts';
import Utils from '../Utils.ts';

const LONGEST_NAME = 25;

const lineLabels = {
  /** What screen readers say. */
  ofLine(line: Line): string {
    const label = getText('NETWORK_GRAPH_ACCESSIBILITY_LINE_LABEL', endsOf(line));
    const selected = line.getSelected() && getText('NETWORK_GRAPH_SELECTED_NODE');
    const words = [label, line.getTitle(), selected].filter(Boolean).join(' ');
    return `${words}.${getText('NETWORK_GRAPH_ACCESSIBILITY_TOGGLE_STATE')}`;
  },

  /** What the user finds it by. */
  forSearch(line: Line): string {
    const [from, to] = endsOf(line).map((name) => Utils.trimText(name, LONGEST_NAME));
    return `${line.getTitle() ? `${line.getTitle()} ` : ''}(${from} -> ${to})`;
  },
};

function endsOf(line: Line): string[] {
  return [line.getFromNode(), line.getToNode()].map((node) => node?._getLabel() ?? '');
}

export default lineLabels;
