/*
 * Draws the outer element of a placeholder and calls two hooks through `this`, one for its classes
 * and one for its inside. An object that spreads this one can so replace a single member and keep
 * the rest.
 */
import { Lib } from '../../../ui/core/Lib.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { PlaceholderBase } from './PlaceholderBase.ts';

const PlaceholderBaseRenderer = {
  apiVersion: 2,

  /** The class that tells the kind of placeholder. */
  CSS_CLASS_PLACEHOLDER: '',

  render(rm: RendererInterface, placeholder: PlaceholderBase): void {
    // Leaving before openStart means that not even an empty element is written.
    if (!placeholder.getHasContent()) {
      return;
    }
    rm.openStart('div', placeholder).class('kawFCardContentPlaceholder');
    // Has to run before openEnd, as classes can be added only while the tag is open.
    this.addOuterAttributes(placeholder, rm);
    rm.attr('tabindex', '0');
    if (placeholder.getRenderTooltip()) {
      rm.attr('title', Lib.getResourceBundleFor('kaw.ui.core').getText('BUSY_TEXT'));
    }
    rm.accessibilityState(placeholder, { role: 'progressbar', valuemin: '0', valuemax: '100' });
    rm.openEnd();
    this.renderContent(placeholder, rm);
    rm.close('div');
  },

  addOuterAttributes(_placeholder: PlaceholderBase, rm: RendererInterface): void {
    rm.class(this.CSS_CLASS_PLACEHOLDER);
  },

  renderContent(_placeholder: PlaceholderBase, _rm: RendererInterface): void {},
};

export default PlaceholderBaseRenderer;
