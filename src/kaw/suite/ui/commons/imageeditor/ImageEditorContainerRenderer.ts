import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import type { ImageEditorContainer } from './ImageEditorContainer.ts';
import filters from './picture/filters.ts';

const CLASS = 'kawSuiteUiCommonsImageEditorContainer';

/** Writes one of two layouts: the large one has a toolbar above, the small one further ones below. */
const ImageEditorContainerRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, container: ImageEditorContainer): void {
    const { _toolbars: toolbars, _panel: panel, _isSmall: isSmall } = container;

    rm.openStart('div', container)
      .class(CLASS)
      .class(isSmall ? `${CLASS}Small` : '')
      .openEnd();
    rm.renderControl(isSmall ? toolbars.mobileHeader : toolbars.header);
    rm.openStart('div').class(`${CLASS}Content`).openEnd();
    rm.openStart('div').class(`${CLASS}Editor`).openEnd();
    rm.renderControl(container.getImageEditor()).close('div');
    if (isSmall) {
      rm.renderControl(toolbars.mobileZoom);
    }
    rm.renderControl(panel.box).close('div');
    if (isSmall) {
      rm.renderControl(toolbars.mobileFooter);
    }
    renderPreviews(rm, container);
    rm.close('div');
  },
};

/** What the previews of the filters refer to: a small picture, and each filter as it is by default. */
function renderPreviews(rm: RendererInterface, container: ImageEditorContainer): void {
  rm.openStart('svg').class(`${CLASS}Previews`).attr('aria-hidden', 'true').openEnd();
  rm.openStart('image', container.getId('origThumbnail'));
  rm.attr('width', '100%').attr('height', '100%').openEnd().close('image');

  for (const { type, defaultValue: value } of container._model.getProperty('/filter/filters')) {
    rm.openStart('filter', container.getId(type)).attr('color-interpolation-filters', 'sRGB');
    rm.openEnd().openStart('feColorMatrix').attr('type', 'matrix');
    rm.attr('values', `${toSvgMatrix(filters.matrixOf({ type, value })!)} 0 0 0 1 0`).openEnd();
    rm.close('feColorMatrix').close('filter');
  }
  rm.close('svg');
}

/** There the alpha channel has a share in each row too. */
function toSvgMatrix(matrix: number[][]): string {
  return matrix
    .map(([red, green, blue, offset]) => `${red} ${green} ${blue} 0 ${offset}`)
    .join(' ');
}

export default ImageEditorContainerRenderer;
