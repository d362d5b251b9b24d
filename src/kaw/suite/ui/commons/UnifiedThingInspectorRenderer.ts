/*
 * Writes only a frame with height and tooltip around the inspector's navigation container; the
 * pages, facets and header inside are rendered by that container and its own children.
 */
import writeTooltip from '../../../m/shared/writeTooltip.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { UnifiedThingInspector } from './UnifiedThingInspector.ts';

const UnifiedThingInspectorRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, inspector: UnifiedThingInspector): void {
    rm.openStart('div', inspector).class('kawSuiteUti').style('height', inspector.getHeight());
    writeTooltip(rm, inspector);
    rm.openEnd().renderControl(inspector.getAggregation('_navContainer')).close('div');
  },
};

export default UnifiedThingInspectorRenderer;
