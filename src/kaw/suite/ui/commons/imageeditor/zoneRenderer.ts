/** Draws zones over a picture: rectangles that can be named, highlighted and resized. */
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';

const CLASS = 'kawSuiteUiCommonsImageEditorZone';

export interface Zone {
  getId(): string;
  getEditable(): boolean;
  getHighlighted(): boolean;
  getLabel(): string;
}

/** The border of zones that can be edited is seen on dark and on light pictures. */
const DASH = 6;
const DURATION = '1s';

const zoneRenderer = {
  /** `renderHandles` writes what an editable zone is resized by. */
  renderZone(
    rm: RendererInterface,
    zone: Zone,
    renderHandles: (rm: RendererInterface) => void,
  ): void {
    const [isEditable, isHighlighted] = [zone.getEditable(), zone.getHighlighted()];

    rm.openStart('div', zone.getId()).class(CLASS);
    rm.class(isEditable ? `${CLASS}Editable` : '').class(
      isHighlighted ? `${CLASS}Highlighted` : '',
    );
    rm.openEnd().openStart('div').class(`${CLASS}Inner`).openEnd();
    if (!isEditable && !isHighlighted) {
      rm.openStart('div').class(`${CLASS}InnerColoring`).openEnd().close('div');
    }
    if (isHighlighted) {
      rm.openStart('div').class(`${CLASS}Label`).openEnd();
      rm.openStart('span').openEnd().text(zone.getLabel()).close('span').close('div');
    }
    if (isEditable) {
      rm.openStart('svg').class(`${CLASS}Border`).attr('aria-hidden', 'true').openEnd();
      zoneRenderer.renderStrokeRect(rm, 'black', DASH, DASH, 0, DURATION);
      zoneRenderer.renderStrokeRect(rm, 'white', DASH, DASH, DASH, DURATION);
      rm.close('svg');
    }
    rm.close('div');
    if (isEditable) {
      renderHandles(rm);
    }
    rm.close('div');
  },

  /** A dashed outline that runs around the rectangle. */
  renderStrokeRect(
    rm: RendererInterface,
    color: string,
    dash: number,
    gap: number,
    offset: number,
    duration: string,
  ): void {
    rm.openStart('rect').attr('x', '0').attr('y', '0').attr('width', '100%').attr('height', '100%');
    rm.attr('fill', 'none').attr('stroke', color).attr('stroke-dasharray', `${dash},${gap}`);
    rm.openEnd().openStart('animate').attr('attributeName', 'stroke-dashoffset');
    rm.attr('repeatCount', 'indefinite')
      .attr('from', offset)
      .attr('to', offset + dash + gap);
    rm.attr('dur', duration).openEnd().close('animate').close('rect');
  },
};
export default zoneRenderer;
