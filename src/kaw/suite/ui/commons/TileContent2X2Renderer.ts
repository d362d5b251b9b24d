/*
 * Writes a tile in one pass: an outer div around the content control, the footer text and a hidden
 * text that describes the tile to screen readers.
 */
import writeTooltip from '../../../m/shared/writeTooltip.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { TileContent2X2 } from './TileContent2X2.ts';

const CLASS = 'kawSuiteTileCnt';
const FRAME = 'ft-TwoByTwo';
const INNER_MARKER = 'kawSuiteUiTcInnerMarker';

const TileContent2X2Renderer = {
  apiVersion: 2,

  render(rm: RendererInterface, area: TileContent2X2): void {
    const [size, content, footer] = [area.getSize(), area.getContent(), area._getFooterText()];
    rm.openStart('div', area).class(CLASS).class(area._getContentType()).class(size).class(FRAME);
    writeTooltip(rm, area);
    rm.accessibilityState({ describedby: area.getId('info') }).openEnd();

    rm.openStart('div', area.getId('content')).class(`${CLASS}Content`).class(size).class(FRAME);
    rm.openEnd();
    // The mark goes on the content control itself, before it is rendered, so that its own output
    // can carry the class. A control that already has it is left alone.
    if (content && !content.hasStyleClass(INNER_MARKER)) {
      content.addStyleClass(INNER_MARKER);
    }
    rm.renderControl(content).close('div');

    rm.openStart('div', area.getId('footer-text')).class(`${CLASS}FtrTxt`).class(size);
    rm.attr('title', footer).openEnd().text(footer).close('div');

    // The id must match the one given to describedby above; an element that is not displayed can
    // still serve as a description.
    rm.openStart('div', area.getId('info')).style('display', 'none').attr('aria-hidden', 'true');
    rm.openEnd().text(area.getAltText()).close('div').close('div');
  },
};

export default TileContent2X2Renderer;
