/** Draws a node as elements of the page, which lie above the graph's picture. */
import type { RendererInterface } from '../../../../../ui/core/rendering/RendererInterface.ts';
import getText from '../../util/getText.ts';
import draw, { type Attributes } from '../drawing/draw.ts';
import semanticColor from '../drawing/semanticColor.ts';
import type { Node } from '../Node.ts';
import nodeFacts from './nodeFacts.ts';
import nodeLooks from './nodeLooks.ts';
import nodeSize from './nodeSize.ts';

/**
 * Starts the class names of the parts written here. nodeLooks spells some of them out in full,
 * such as those ending in Inner and NodeTitleText, so a change here has to be made there too.
 */
const CLASS = 'kawSuiteUiCommonsNetworkGraphDiv';
/**
 * Marks the title and its icon, but not the description. In a circle, nodeLooks.setShaded dims
 * what has this class by itself, as the title lies outside the wrapper.
 */
const TITLE = `${CLASS}NodeTitleText`;
const NARROWEST = '160px';

/** Of the statuses that every graph knows. */
const STATUS_ICONS: Record<string, string | undefined> = {
  Success: 'kaw-icon://sys-enter-2',
  Error: 'kaw-icon://error',
  Warning: 'kaw-icon://status-critical',
  Information: 'kaw-icon://information',
};

const htmlNode = {
  render(node: Node, rm: RendererInterface, isForMap: boolean): void {
    const id = node._getElementId();
    // the graph itself places its nodes, when the layout knows where they belong
    const isPlaced = isForMap || !node._getGraph()?._bMainRender;
    // A coordinate of 0 is treated like a missing one and gives an empty value; a y of 40 gives a
    // top of 40px.
    const style = draw.styleText({
      top: isPlaced && node.getY() ? `${node.getY()}px` : '',
      left: isPlaced && node.getX() ? `${node.getX()}px` : '',
      'min-width': NARROWEST,
    });
    open(rm, { id, 'data-kaw-ui': id, class: nodeLooks.classesOf(node), style });
    // renderContent gets the renderer, so it can write directly into the open div; a text that it
    // returns is added after that, and an empty result adds nothing.
    const markup = node.renderContent({ renderManager: rm });
    if (markup) {
      rm.unsafeHtml(markup);
    }
    rm.close('div');
  },

  /** The shape with the places of the buttons beside it; a circle has its texts below. */
  content(node: Node, rm: RendererInterface): void {
    const isBox = node._isBox();
    const border = node._getColor('Border');
    const frame = {
      id: node._getPartId('wrapper'),
      class: `${CLASS}Inner ${semanticColor.toClass('BORDER', border)}`,
      style: semanticColor.toStyle('border-color', border),
    };

    // Holds the places for the buttons, the frame and the mark. nodeLooks.setShaded appends the
    // shade of a circle here, so the texts that follow further down stay out of it.
    open(rm, { id: node._getPartId('wrapperwithbuttons'), class: `${CLASS}WithButtons` });
    node.renderHtmlActionButtons({ renderManager: rm });
    // nodeSize.takeFromPage reads the height of this element as the size of a circle, and
    // nodeLooks paints its border. Whatever adds to its height adds to that size, which is why the
    // texts of a circle are written after it is closed.
    open(rm, frame);
    if (isBox) {
      header(node, rm);
      additionalContent(node, rm);
    } else {
      titleIcon(node, rm, `${CLASS}NodeCircleIcon`);
    }
    draw.element(rm, 'div', {
      attributes: { id: node._getPartId('focus'), class: `${CLASS}Focus` },
    });
    rm.close('div');
    mark(node, rm);
    rm.close('div');
    if (!isBox) {
      title(node, rm, node._getColor('Content'));
      description(node, rm);
    }
  },

  /** What is inside is put there while the buttons are on display. */
  actionButtons(node: Node, rm: RendererInterface): void {
    const name = `${CLASS}ActionButtons`;
    for (const side of ['Left', 'Right']) {
      // nodeLabels looks for leftdivbuttons in the id of a button's parent to say on which side it
      // is, so the spelling has to stay the same in both places.
      const id = node._getPartId(`${side.toLowerCase()}divbuttons`);
      draw.element(rm, 'div', { attributes: { id, class: `${name} ${name}${side}` } });
    }
  },
};

/**
 * Leaves the div open: each call needs its own rm.close('div') later, the innermost first.
 */
function open(rm: RendererInterface, attributes: Attributes): void {
  draw.element(rm, 'div', { attributes, close: false });
}

function header(node: Node, rm: RendererInterface): void {
  const background = node._getColor('Background');
  open(rm, {
    id: node._getPartId('header'),
    class: `${CLASS}Header ${semanticColor.toClass('BACKGROUND', background)}`,
    style: semanticColor.toStyle('background-color', background),
  });
  // A copy of the node, which has an id suffix, goes without the check box, as the control can
  // stand in the page once.
  if (node.getHeaderCheckBoxState() !== 'Hidden' && !node._idSuffix) {
    rm.renderControl(node._getHeaderCheckbox());
  }
  titleIcon(node, rm, `${CLASS}NodeIconTitle`);
  title(node, rm, node._getColor('HeaderContent'));
  statusIcon(node, rm);
  rm.close('div');
}

function title(node: Node, rm: RendererInterface, color: string): void {
  // The alternative text steps in for an empty title; when both are empty, neither the text nor
  // the element that clears the floats is written.
  const text = node.getTitle() || node.getAltText();
  if (text) {
    textBlock(rm, text, node.getTitleLineSize(), `${TITLE} ${CLASS}NodeTitle`, color);
    draw.element(rm, 'div', { attributes: { style: 'clear:both' } });
  }
}

function description(node: Node, rm: RendererInterface): void {
  if (nodeFacts.showsDescription(node)) {
    const name = `${CLASS}NodeDescription`;
    const color = node._getColor('Content');
    textBlock(rm, node.getDescription()!, node.getDescriptionLineSize(), name, color);
  }
}

/** With 0 lines, the text takes all that it needs. */
function textBlock(
  rm: RendererInterface,
  text: string,
  lines: number,
  name: string,
  color: string,
): void {
  const breaks = lines === 1 ? `${CLASS}TextBreakAll` : '';
  // A limit of 0 turns into an empty value, so no clamp of 0 lines is asked for, while 3 gives a
  // clamp of 3.
  const attributes = {
    class: `${CLASS}NodeText ${name} ${breaks} ${semanticColor.toClass('TEXT', color)}`,
    style:
      draw.styleText({ '-webkit-line-clamp': lines || '' }) + semanticColor.toStyle('color', color),
  };
  draw.element(rm, 'div', { attributes, text });
}

function titleIcon(node: Node, rm: RendererInterface, name: string): void {
  if (nodeFacts.showsImage(node)) {
    const { width, height } = nodeSize.imageSize(node);
    const style = `width:${width}px;height:${height}px`;
    const attributes = { src: node.getImage()!.getSrc(), alt: '', style };
    draw.element(rm, 'img', { attributes: { class: `${CLASS}NodeImage`, ...attributes } });
  } else if (node.getIcon()) {
    iconBlock(node, rm, node.getIcon()!, `${name} ${TITLE}`);
  }
}

function statusIcon(node: Node, rm: RendererInterface): void {
  const status = node.getStatus();
  // The check for an own key keeps a status named like an inherited member, such as toString, from
  // finding something. A status that isn't in the table has no icon in the header.
  const icon = status && Object.hasOwn(STATUS_ICONS, status) && STATUS_ICONS[status];
  if (icon) {
    iconBlock(node, rm, icon, `${CLASS}NodeStatusIcon`, status);
  }
}

function iconBlock(
  node: Node,
  rm: RendererInterface,
  icon: string,
  name: string,
  iconClass = '',
): void {
  const size = node.getIconSize();
  const color = node._getColor(node._isBox() ? 'HeaderContent' : 'Content');
  const font = draw.styleText({ 'font-size': size ? `${size}px` : '' });
  open(rm, {
    class: `${name} ${CLASS}NodeIcon ${semanticColor.toClass('TEXT', color)}`,
    style: semanticColor.toStyle('color', color),
  });
  node._renderHtmlIcon(icon, iconClass, null, font, null, rm);
  rm.close('div');
}

/** Seen while the node hides others. */
function mark(node: Node, rm: RendererInterface): void {
  // Nothing here tests whether the node is collapsed: the mark is written in either case, with the
  // hint icon where the node names none.
  const name = 'kawSuiteUiCommonsNetworkNode';
  open(rm, {
    id: node._getPartId('statusiconwrapper'),
    title: getText('NETWORK_GRAPH_COLLAPSED'),
    class: `${name}DivInfoWrapper ${name}InfoWrapper`,
  });
  open(rm, { class: `${name}DivInfoIcon ${CLASS}NodeIcon` });
  node._renderHtmlIcon(node.getStatusIcon() || 'kaw-icon://hint', null, null, null, null, rm);
  rm.close('div');
  rm.close('div');
}

function additionalContent(node: Node, rm: RendererInterface): void {
  // Without this, a box that has neither a description nor visible attributes would get an empty
  // block below its header.
  if (!(nodeFacts.showsDescription(node) || nodeFacts.showsAttributes(node))) {
    return;
  }
  // the id is spelled as style sheets and tests of applications know it
  const id = node._getPartId('additionalwarpper');
  open(rm, { id, class: `${CLASS}AdditionalContent` });
  description(node, rm);
  if (nodeFacts.showsAttributes(node)) {
    open(rm, { class: `${CLASS}NodeAttributes` });
    for (const attribute of nodeFacts.visibleAttributes(node)) {
      open(rm, { class: `${CLASS}NodeAttribute` });
      draw.element(rm, 'span', { text: attribute.getLabel() });
      draw.element(rm, 'span', { text: attribute.getValue() });
      rm.close('div');
    }
    rm.close('div');
  }
  rm.close('div');
}

export default htmlNode;
