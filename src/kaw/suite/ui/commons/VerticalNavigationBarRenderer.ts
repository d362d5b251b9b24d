/*
 * Supplies the class names and the link content of the vertical bar, and takes the rest from
 * NavigationBarRenderer. The link class must stay equal to the selector with which
 * VerticalNavigationBar finds its links.
 */
import renderTextPart from '../../../m/shared/renderTextPart.ts';
import NavigationBarRenderer from '../../../ui/commons/NavigationBarRenderer.ts';
import type { NavigationItem } from '../../../ui/commons/NavigationItem.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import { CountingNavigationItem } from './CountingNavigationItem.ts';

const CLASS = 'kawSuiteTvNavBar';

const VerticalNavigationBarRenderer = {
  ...NavigationBarRenderer,

  getStyleClass(): string {
    return CLASS;
  },

  getLinkClass(): string {
    return `${CLASS}ItemLink`;
  },

  renderLinkContent(rm: RendererInterface, item: NavigationItem): void {
    const quantity = item instanceof CountingNavigationItem ? item.getQuantity() : null;
    renderTextPart(rm, item.getId('text'), `${CLASS}ItemText`, item.getText());
    // A quantity of 0 is passed on as it is, since only null and undefined become an empty text.
    renderTextPart(rm, item.getId('quantity'), `${CLASS}ItemQuantity`, quantity ?? '');
  },
};

export default VerticalNavigationBarRenderer;
