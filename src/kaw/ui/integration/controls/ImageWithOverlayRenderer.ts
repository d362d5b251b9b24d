/*
 * Writes the image first and the layout of texts after it, inside one div. Padding class and title
 * attribute must be added before `openEnd`, while the opening tag can still take them.
 */
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import type { ImageWithOverlay } from './ImageWithOverlay.ts';

const ImageWithOverlayRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, control: ImageWithOverlay): void {
    const tooltip = control.getTooltip_AsString();

    rm.openStart('div', control).class('kawUiIntImageWithOverlay');
    if (control.getPadding() === 'MediumStart') {
      rm.class('kawUiIntImageWithOverlayPaddingMediumStart');
    }
    if (tooltip) {
      rm.attr('title', tooltip);
    }
    rm.openEnd();
    rm.renderControl(control.getImage()).renderControl(control._getTextsLayout());
    rm.close('div');
  },
};

export default ImageWithOverlayRenderer;
