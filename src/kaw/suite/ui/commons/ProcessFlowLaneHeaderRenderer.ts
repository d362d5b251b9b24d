/*
 * Writes a lane header as a box with the role of an image, whose label carries the spoken text. A
 * symbol is finished early with one styled span, while a lane goes on to the donut chart, its icon
 * and its text.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { ProcessFlowLaneHeader } from './ProcessFlowLaneHeader.ts';
import ring from './processflow/laneheader/ring.ts';

const CLASS = 'suiteUiProcessFlowLaneHeader';

const ProcessFlowLaneHeaderRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, header: ProcessFlowLaneHeader): void {
    const symbol = header._getSymbolType();
    const label = symbol ? header._getSymbolAriaText() : header._getAriaText();
    rm.openStart('div', header).class(`${CLASS}Container`).attr('role', 'img');
    rm.attr('aria-label', label);
    // This class must come before openEnd, which is why each path below ends the start tag itself.
    if (header._isHeaderMode()) {
      rm.class(`${CLASS}Pointer`);
    }
    if (symbol) {
      rm.class(`${CLASS}Symbol`).openEnd();
      // 'START' becomes 'Start', which gives the class suiteUiProcessFlowLaneHeaderStartSymbol.
      const kind = `${symbol[0]}${symbol.slice(1).toLowerCase()}`;
      rm.openStart('span').class(`${CLASS}${kind}Symbol`).openEnd().close('span').close('div');
      return;
    }
    rm.openEnd();
    writeIcon(rm, header);
    rm.openStart('span', header.getId('lh-text')).class(`${CLASS}Text`);
    rm.attr('title', header.getText()).openEnd().text(header.getText()).close('span').close('div');
  },
};

export default ProcessFlowLaneHeaderRenderer;

function writeIcon(rm: RendererInterface, header: ProcessFlowLaneHeader): void {
  const src = header.getIconSrc();
  rm.openStart('div').class(`${CLASS}Icon`).openEnd();
  rm.openStart('svg', header.getId('donut-chart')).attr('viewBox', '0 0 56 56').openEnd();
  ring.render(rm, header);
  rm.close('svg');
  // Without a source no image control is asked for, and the ring stands alone.
  if (src) {
    rm.renderControl(header._getImage(header.getId('lh-icon'), src));
  }
  rm.close('div');
}
