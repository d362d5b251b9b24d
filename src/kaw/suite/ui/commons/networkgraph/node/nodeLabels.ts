/** What screen readers say about a node and its buttons. */
import getText from '../../util/getText.ts';
import type { Graph } from '../Graph.ts';
import type { Node } from '../Node.ts';
import nodeFacts from './nodeFacts.ts';

const nodeLabels = {
  ofNode(node: Node, graph: Graph | null): string {
    const status = node.getStatus();
    const words = [getText('NETWORK_GRAPH_NODE'), node._getLabel()];

    if (node._isBox()) {
      const attributes = nodeFacts.visibleAttributes(node);
      words.push(...attributes.flatMap((each) => [each.getLabel(), each.getValue()]));
    }
    if (status) {
      // A status that the graph doesn't know, or a missing graph, leaves the key of the status to
      // be read out.
      words.push(getText('PF_ARIA_STATUS'), graph?._oStatuses.get(status)?.getTitle() ?? status);
    }
    if (node.getSelected()) {
      words.push(getText('NETWORK_GRAPH_SELECTED_NODE'));
    }
    return `${words.filter(Boolean).join(' ')}.${getText('NETWORK_GRAPH_ACCESSIBILITY_TOGGLE_STATE')}`;
  },

  ofButton(button: Element, graph: Graph | null): string {
    // Buttons in the page carry their text in the title attribute, those in the picture in a title
    // element, which svgActionButton writes inside the circle.
    const words = graph?._isUseNodeHtml()
      ? [sideOf(button), button.getAttribute('title')]
      : [button.querySelector('title')?.textContent];
    words.push(getText('NETWORK_GRAPH_ACCESSIBILITY_ACTION_BUTTON'));
    return words.filter(Boolean).join(' ');
  },
};

function sideOf(button: Element): string {
  const id = button.parentElement?.id;
  // Relies on the ids that htmlNode.actionButtons gives: any other parent id counts as right, and
  // a parent without an id gives no side.
  const side = id?.includes('leftdivbuttons') ? 'LEFT' : 'RIGHT';
  return id ? getText(`NETWORK_GRAPH_ACCESSIBILITY_ACTION_BUTTONS_${side}`) : '';
}

export default nodeLabels;
