import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import getText from '../util/getText.ts';
import type { Graph } from './Graph.ts';

const CLASS = 'kawSuiteUiCommonsNetworkGraph';

/** Writes the frame. The graph puts its elements there when they are measured and laid out. */
const GraphRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, graph: Graph): void {
    const part = (suffix: string, name: string) =>
      rm.openStart('div', graph.getId(suffix)).class(`${CLASS}${name}`);

    rm.openStart('div', graph).class(CLASS);
    rm.class(graph._bIsFullScreen ? `${CLASS}FullScreen` : '');
    rm.style('width', graph.getWidth()).style('height', graph.getHeight()).openEnd();
    rm.renderControl(graph.getAggregation('_toolbar'));

    part('wrapper', 'Wrapper').attr('tabindex', '0').attr('role', 'application');
    rm.attr('aria-live', 'off').attr('aria-label', getText('NETWORK_GRAPH_ACCESSIBILITY_LABEL'));
    rm.openEnd();
    part('accessibility', 'Accessibility').class('kawUiInvisibleText').openEnd().close('div');
    // arrow keys scroll it through the elements; by itself it is no stop of the Tab key
    part('scroller', 'Scroller').attr('tabindex', '-1').openEnd();
    part('innerscroller', 'InnerScroller').openEnd();
    part('divgroups', 'DivGroups').class(`${CLASS}NoSelect`).openEnd().close('div');
    part('divnodes', 'DivNodes').class(`${CLASS}NoSelect`).openEnd().close('div');
    part('tooltiplayer', 'TooltipLayer').openEnd().close('div');
    rm.close('div').close('div');
    part('ctrlalert', 'CtrlAlert').openEnd().close('div');
    rm.close('div');

    part('legend', 'Legend').openEnd().close('div');
    rm.close('div');
  },
};

export default GraphRenderer;
