/*
 * Draws a chart container as an outer div with a wrapper, in which a toolbar area stands above a
 * chart area with one content. Which toolbar and which content are shown is read from the
 * container.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { ChartContainer } from './ChartContainer.ts';

const CLASS = 'kawSuiteUiCommonsChartContainer';

const ChartContainerRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, container: ChartContainer): void {
    // One table among the contents is enough, even while another content is shown. The class is
    // compared by its name, so a subclass doesn't count.
    const isTable = container
      .getContent()
      .some((item) => item.getContent()?.getMetadata().getName() === 'kaw.ui.table.Table');
    // Without a selection the first content is shown. Without contents this is undefined, and the
    // chart area stays empty.
    const content = container.getSelectedContent() ?? container.getContent()[0];

    rm.openStart('div', container).class(CLASS).style('width', container.getWidth()).openEnd();
    rm.openStart('div', container.getId('wrapper')).class(`${CLASS}Wrapper`);
    if (isTable) {
      rm.style('height', '100%');
    }
    if (container.getEnableScroll()) {
      rm.class(`${CLASS}Scrollable`);
    }
    rm.openEnd();
    rm.openStart('div').class(`${CLASS}ToolBarArea`).openEnd();
    rm.renderControl(container._getShownToolbar()).close('div');

    rm.openStart('div', container.getId('chartArea')).class(`${CLASS}ChartArea`);
    if (isTable) {
      rm.style('height', '100%').style('width', '100%');
    }
    rm.openEnd();
    if (content) {
      rm.renderControl(content);
    }
    rm.close('div').close('div').close('div');
  },
};

export default ChartContainerRenderer;
