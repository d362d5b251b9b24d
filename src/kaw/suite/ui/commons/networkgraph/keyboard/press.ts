/** What a key does to the element that has the focus. */
import { Group } from '../Group.ts';
import type { FocusRecord } from '../graph/Focus.ts';
import { Line } from '../Line.ts';
import markerClasses from '../markerClasses.ts';
import { Node } from '../Node.ts';

const press = {
  /** As a click on the element, or on its button. */
  enter({ item, button }: FocusRecord): void {
    if (button instanceof Element) {
      click(button);
    } else if (item instanceof Group) {
      pressGroup(item, button);
    } else if (item instanceof Node) {
      pressNode(item);
    } else if (item instanceof Line) {
      const { x: clientX, y: clientY } = item._getArrowFragmentVector().apex;
      item._click({ clientX, clientY, skipConversion: true });
    }
  },

  /** Shows the details, of a node where it has a button for them. */
  details({ item }: FocusRecord): void {
    if (item instanceof Group) {
      item._showDetail();
    } else if (item instanceof Line) {
      const point = item._getArrowFragmentVector().apex;
      item._getGraph()?._tooltip.openDetail({ item, point });
    } else if (item?.hasVisibleActionButtons() && item.getShowDetailButton()) {
      const button = item.getDomRef('actionDetail');
      if (button) {
        item._detailClick(button);
      }
    }
  },
};

function pressGroup(group: Group, button: unknown): void {
  if (button === Group.BUTTONS.COLLAPSE) {
    group._collapse();
  } else if (button === Group.BUTTONS.MENU) {
    group._setMenuButtonFocus(false);
    group._showDetail();
  } else {
    group._openDetail();
  }
}

/** A key leaves no pointer behind that would highlight a node. */
function pressNode(node: Node): void {
  node._onClick(false);
  if (!node.getSelected()) {
    node.getDomRef()?.classList.remove(markerClasses.HIGHLIGHT_CLASS);
    node._setStatusColors('');
  }
}

/** In the picture, the face of a button takes the clicks. */
function click(button: Element): void {
  const target = button instanceof SVGElement ? button.firstElementChild : button;
  target?.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }));
}

export default press;
