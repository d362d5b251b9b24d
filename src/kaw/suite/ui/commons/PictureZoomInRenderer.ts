/*
 * Draws the picture as a single element that can take the focus, with the description as its
 * label. The busy indicator, if there is one, comes before the image and the text.
 */
import writeTooltip from '../../../m/shared/writeTooltip.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { PictureZoomIn } from './PictureZoomIn.ts';

const CLASS = 'kawSuiteUiCommonsPictureZoomIn';

const PictureZoomInRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, picture: PictureZoomIn): void {
    const busyIndicator = picture.getBusyIndicator();
    rm.openStart('div', picture).class(CLASS).attr('role', 'img').attr('tabindex', 0);
    rm.attr('aria-label', picture.getDescription());
    writeTooltip(rm, picture);
    rm.openEnd();
    // Depends only on whether an indicator is set, not on whether the image is still loading.
    if (busyIndicator) {
      rm.openStart('div', picture.getId('busy')).class(`${CLASS}Busy`).openEnd();
      rm.renderControl(busyIndicator).close('div');
    }
    rm.renderControl(picture.getAggregation('_image'));
    rm.renderControl(picture.getAggregation('_description')).close('div');
  },
};

export default PictureZoomInRenderer;
