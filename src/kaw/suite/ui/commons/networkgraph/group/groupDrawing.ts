/** Draws a group as an element of the page, below the nodes and lines of the graph. */
import type { RendererInterface } from '../../../../../ui/core/rendering/RendererInterface.ts';
import getText from '../../util/getText.ts';
import draw, { type Attributes } from '../drawing/draw.ts';
import semanticColor from '../drawing/semanticColor.ts';
import type { Group } from '../Group.ts';
import HEADER_SIZE from './HEADER_SIZE.ts';

const CLASS = 'kawSuiteUiCommonsNetwork';

const groupDrawing = {
  // Columns get only their header. Other groups get a box if they aren't ignored, the graph is
  // layered and their width is above 0; otherwise nothing is written.
  render(group: Group, rm: RendererInterface): void {
    const graph = group._getGraph();
    if (group._isColumn()) {
      columnHeader(group, rm);
    } else if (!group._isIgnored() && graph?._isLayered() && group._iWidth > 0) {
      box(group, rm);
    }
  },

  /** The colours of the menu button in the group's custom status. */
  paintMenu(group: Group, icon: Element, isHovered: boolean): void {
    const background = group._getColor(isHovered ? 'HoverBackground' : 'Background');
    const content = group._getColor(isHovered ? 'HoverContent' : 'Content');
    // A swim lane keeps its background whatever the status says, but still takes the content
    // colour below.
    if (background && !group._bIsSwimLane) {
      semanticColor.paint(icon, 'background-color', background);
      // The border follows the background only if semanticColor knows the value as a name; for
      // other values it is left alone.
      if (semanticColor.isName(background)) {
        semanticColor.paint(icon, 'border-color', background);
      }
    }
    if (content) {
      semanticColor.paint(icon, 'color', content);
    }
  },
};

/**
 * Leaves the element open, so each call needs its own rm.close('div') after the content.
 */
function open(rm: RendererInterface, attributes: Attributes): void {
  draw.element(rm, 'div', { attributes, close: false });
}

function box(group: Group, rm: RendererInterface): void {
  const id = group._getElementId();
  // A collapsed swim lane keeps its full height, unlike other collapsed groups. With an _iHeight
  // of 200, a collapsed group is 32px high and a collapsed swim lane 200px.
  const isFull = !group.getCollapsed() || group._isCollapsedSwimLane();
  const status = group._getStatusStyle({
    'border-color': 'Border',
    'border-width': 'BorderWidth',
    'border-style': 'BorderStyle',
  });
  // A group without coordinates is drawn at 0, 0.
  const place = draw.styleText({
    top: `${group.getY() ?? 0}px`,
    left: `${group.getX() ?? 0}px`,
    width: `${group._iWidth}px`,
    height: `${isFull ? group._iHeight : HEADER_SIZE}px`,
  });

  open(rm, { id, 'data-kaw-ui': id, class: group._getGroupClass(), style: place + status.style });
  header(group, rm);
  rm.close('div');
}

function header(group: Group, rm: RendererInterface): void {
  open(rm, { id: group._getPartId('header'), class: `${CLASS}GroupHeader` });
  // A group with an _idSuffix gets no check box, even where its state isn't 'Hidden'.
  if (group.getHeaderCheckBoxState() !== 'Hidden' && !group._idSuffix) {
    rm.renderControl(group._getHeaderCheckbox());
  }
  title(group, rm);
  button(group, rm, 'menu', 'kaw-icon://information', getText('NETWORK_GRAPH_GROUP_DETAIL'));
  const arrow = `kaw-icon://slim-arrow-${group.getCollapsed() ? 'right' : 'down'}`;
  const text = getText('NETWORK_GRAPH_EXPAND_COLLAPSE');
  button(group, rm, 'collapse', arrow, text);
  rm.close('div');
}

function title(group: Group, rm: RendererInterface): void {
  group._renderHtmlIcon(group.getIcon(), `${CLASS}GroupHeaderIcon`, null, null, null, rm);
  const text = group.getTitle();
  const attributes = { class: `${CLASS}GroupHeaderTitle`, title: text };
  draw.element(rm, 'div', { attributes, text });
}

/**
 * The name goes into the element's id through _getPartId, so 'menu' and 'collapse' are what tells
 * the two buttons of a group apart.
 */
function button(
  group: Group,
  rm: RendererInterface,
  name: 'menu' | 'collapse',
  icon: string,
  text: string,
): void {
  open(rm, { id: group._getPartId(name), class: `${CLASS}GroupHeaderButton`, title: text });
  group._renderHtmlIcon(icon, `${CLASS}GroupHeaderMenuIcon`, null, null, null, rm);
  rm.close('div');
}

/** Where two columns face each other, their groups are only named above them. */
function columnHeader(group: Group, rm: RendererInterface): void {
  const id = group._getElementId();
  // Index 0 goes to the left half, and right-to-left swaps the sides: there index 0 gives true !==
  // true, so false, and lands at left:50%, while index 1 lands at left:0%. Without a graph,
  // left-to-right applies.
  const isFirst = (group._iTopGroupIndex === 0) !== !!group._getGraph()?._bIsRtl;
  // Drawn with the left header only, so that a pair of columns gets one delimiter and not two.
  if (isFirst) {
    draw.element(rm, 'div', { attributes: { class: `${CLASS}TopGroupDelimiter` } });
  }
  open(rm, {
    id,
    'data-kaw-ui': id,
    class: `${CLASS}TopGroup ${isFirst ? '' : `${CLASS}TopGroupRight`}`,
    style: `top:0;left:${isFirst ? 0 : 50}%;width:50%;height:${HEADER_SIZE}px;`,
  });
  open(rm, { class: `${CLASS}TopGroupHeader` });
  // The header element is written even without title and icon; only its content is left out.
  if (group.getTitle() || group.getIcon()) {
    title(group, rm);
  }
  rm.close('div');
  rm.close('div');
}

export default groupDrawing;
