/** Changes how a drawn node looks, without drawing it again: by its state, the focus, or what is next to it. */
import semanticColor from '../drawing/semanticColor.ts';
import markerClasses from '../markerClasses.ts';
import type { Node } from '../Node.ts';

/** The variants of a status's colours. */
export type LookVariant = '' | 'Selected' | 'Hover';

const SHADE = 'kawSuiteUiCommonsNetworkGraphDivInnerCloned kawSuiteUiCommonsNetworkGraphDivInner';
const TITLES = '.kawSuiteUiCommonsNetworkGraphDivNodeTitleText';
const SHADED = '0.3';

const nodeLooks = {
  classesOf(node: Node): string {
    const names = [
      node._isHtml() ? 'GraphDivNode' : 'Node',
      node._hasCustomStatus() && 'NodeCustomStatus',
      node._isBox() ? 'Box' : 'NodeCircle',
    ];
    return [
      ...names.filter(Boolean).map((name) => `kawSuiteUiCommonsNetwork${name}`),
      node.getSelected() ? markerClasses.SELECT_CLASS : '',
      node._getStatusClass(),
      ...(node.aCustomStyleClasses ?? []),
    ].join(' ');
  },

  /**
   * The colours of the node's custom status; without one, those of the style sheet count. A status without
   * colours of its own for the pointer keeps those that it has.
   */
  setStatusColors(node: Node, variant: LookVariant): void {
    if (!node._hasCustomStatus()) {
      return;
    }
    const colorOf = (aspect: 'Background' | 'Border') =>
      node._getColor(`${variant}${aspect}`) || (variant === 'Hover' ? node._getColor(aspect) : '');
    const [background, border] = [colorOf('Background'), colorOf('Border')];
    if (node._isHtml()) {
      semanticColor.paint(node.getDomRef('wrapper'), 'border-color', border);
      semanticColor.paint(node.getDomRef('header'), 'background-color', background);
    } else {
      semanticColor.paint(node.getDomRef('innerBox'), 'stroke', border);
      semanticColor.paint(node.getDomRef('innerStatusBox'), 'fill', background);
    }
  },

  setFocusColor(node: Node, hasFocus: boolean): void {
    const color = node._getColor(hasFocus ? 'SelectedFocus' : 'Focus');
    semanticColor.paint(node.getDomRef('focus'), 'border-color', color);
  },

  /** A circle keeps its texts readable as far as they are no titles. */
  setShaded(node: Node, isShaded: boolean): void {
    const opacity = isShaded ? SHADED : '';
    const root = node.getDomRef();
    if (!node._isCircle()) {
      root?.style.setProperty('opacity', opacity);
      return;
    }
    node.getDomRef('wrapper')?.style.setProperty('opacity', opacity);
    for (const title of root?.querySelectorAll<HTMLElement>(TITLES) ?? []) {
      title.style.opacity = opacity;
    }
    const frame = node.getDomRef('wrapperwithbuttons');
    for (const shade of frame?.querySelectorAll(`.${SHADE.replace(' ', '.')}`) ?? []) {
      shade.remove();
    }
    if (isShaded && frame) {
      const shade = document.createElement('div');
      shade.className = SHADE;
      frame.append(shade);
    }
  },
};

export default nodeLooks;
