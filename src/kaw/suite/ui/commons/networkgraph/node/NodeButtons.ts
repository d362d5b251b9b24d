/** The buttons beside a selected node. They are put into the document when they are shown. */
import jQuery from '../../../../../ui/dom/jQuery.ts';
import type { ActionButtonPosition } from '../../library.ts';
import getText from '../../util/getText.ts';
import type { HtmlActionButton } from '../drawing/htmlActionButton.ts';
import markerClasses from '../markerClasses.ts';
import type { Node } from '../Node.ts';
import collapsing from './collapsing.ts';
import nodeFacts from './nodeFacts.ts';
import svgActionButton from './svgActionButton.ts';

/**
 * Gathers the buttons of a node, its own and those of the application, and puts them beside it, as
 * HTML or as SVG depending on how the node is drawn. The list isn't kept: `show` and `getEnabled`
 * collect it anew from the node's current state, and ids lead back to the elements. Whether
 * buttons are on display is held in two places, a flag on the node and a class on its element, and
 * `areVisible` asks for both.
 */
export interface NodeButton extends HtmlActionButton {
  id: string;
  position: ActionButtonPosition;
  click: () => void;
}

const { VISIBLE_ACTIONS_BUTTONS_CLASS } = markerClasses;

export class NodeButtons {
  readonly #node: Node;

  constructor(node: Node) {
    this.#node = node;
  }

  show(areShown: boolean): void {
    const node = this.#node;
    // Comes first, as it resets the flag that the next line sets, and so that a repeated call
    // doesn't double the buttons.
    this.remove();
    node._bActionButtonsRendered = areShown;
    node.getDomRef()?.classList.toggle(VISIBLE_ACTIONS_BUTTONS_CLASS, areShown);
    if (areShown && node.getDomRef()) {
      if (node._isHtml()) {
        this.#showInPage();
      } else {
        svgActionButton.addAll(node, this.#collect());
      }
    }
  }

  /** Takes them out of the document. */
  remove(): void {
    const node = this.#node;
    for (const side of ['left', 'right']) {
      // The containers themselves stay, since `#showInPage` looks them up to fill them again.
      node.getDomRef(`${side}divbuttons`)?.replaceChildren();
    }
    node.getDomRef('actionButtons')?.remove();
    node._bActionButtonsRendered = false;
  }

  areVisible(): boolean {
    const { classList } = this.#node.getDomRef() ?? {};
    return (
      this.#node._bActionButtonsRendered && !!classList?.contains(VISIBLE_ACTIONS_BUTTONS_CLASS)
    );
  }

  /** In the order in which the Tab key reaches them. */
  getEnabled(): HTMLElement[] {
    // Left sorts before Right, and the sort is stable: within a side the collected order stays,
    // the node's own before the application's. Buttons that aren't in the document drop out.
    return this.#collect()
      .filter(({ enable }) => enable)
      .toSorted((a, b) => a.position.localeCompare(b.position))
      .map(({ id }) => document.getElementById(id))
      .filter((element) => element !== null);
  }

  /** Answers nothing while the buttons are not on display. */
  getExpandButton(): HTMLElement | null {
    return this.#node.getDomRef('actionCollapse');
  }

  #showInPage(): void {
    const node = this.#node;
    for (const button of this.#collect()) {
      const container = node.getDomRef(`${button.position.toLowerCase()}divbuttons`);
      if (container) {
        node._appendActionButton(button, jQuery(container));
      }
    }
  }

  #collect(): NodeButton[] {
    return [...this.#collectOwn(), ...this.#collectOfApplication()];
  }

  #collectOwn(): NodeButton[] {
    const node = this.#node;
    // A condition that fails leaves false in the list, which the filter at the end takes out.
    const buttons: (NodeButton | false)[] = [
      node.getShowExpandButton() &&
        nodeFacts.hasVisibleChildren(node) && {
          id: node.getId('actionCollapse'),
          title: getText('NETWORK_GRAPH_EXPAND_COLLAPSE'),
          icon: collapsing.getExpandIcon(node),
          class: 'kawSuiteUiCommonsNetworkNodeActionCollapseIcon',
          enable: true,
          position: 'Right',
          // Only an expanded node collapses; from Collapsed and Partial alike, the press expands.
          click: () => node.setCollapsed(node._oExpandState === 'Expanded'),
        },
      node.getShowDetailButton() &&
        nodeFacts.hasDetails(node) && {
          id: node.getId('actionDetail'),
          title: getText('NETWORK_GRAPH_NODE_DETAILS'),
          icon: 'kaw-icon://information',
          enable: true,
          position: 'Right',
          // Looked up at the press, as the element needn't exist yet when the button is collected.
          click: () => node._detailClick(node.getDomRef('actionDetail')),
        },
      node.getShowActionLinksButton() &&
        node.getActionLinks().length > 0 && {
          id: node.getId('actionLinks'),
          title: getText('NETWORK_GRAPH_NODE_LINKS'),
          icon: 'kaw-icon://chain-link',
          enable: true,
          position: 'Right',
          click: () => node._getGraph()?._tooltip.openLinks(node, node.getDomRef('actionLinks')),
        },
    ];
    return buttons.filter((button) => !!button);
  }

  #collectOfApplication(): NodeButton[] {
    return this.#node.getActionButtons().map((button) => {
      // The hyphen keeps these names apart from the node's own, such as actionDetail, whatever id
      // the application's button has.
      const id = this.#node.getId(`action-${button.getId()}`);
      return {
        id,
        title: button.getTitle(),
        icon: button.getIcon(),
        enable: button.getEnabled(),
        position: button.getPosition(),
        click: () => button.firePress({ buttonElement: document.getElementById(id) }),
      };
    });
  }
}
export default NodeButtons;
