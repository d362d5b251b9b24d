/*
 * Writes the group as an outer element with two parts: a header holding title and description,
 * then the content. Every openStart needs its close in the right order, as the elements nest.
 */
import writeTooltip from '../../../m/shared/writeTooltip.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { UnifiedThingGroup } from './UnifiedThingGroup.ts';

const UnifiedThingGroupRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, group: UnifiedThingGroup): void {
    rm.openStart('div', group).class('kawSuiteUtg');
    writeTooltip(rm, group);
    rm.openEnd();

    rm.openStart('div', group.getId('thing-group-header')).class('kawSuiteUtgHeader').openEnd();
    rm.openStart('div', group.getId('thing-group-title')).class('kawSuiteUtgTitle').openEnd();
    rm.text(group.getTitle() ?? '').close('div');
    rm.openStart('div', group.getId('thing-group-desc')).class('kawSuiteUtgDesc').openEnd();
    // The first close ends the description, the second the header around it.
    rm.text(group.getDescription() ?? '')
      .close('div')
      .close('div');

    rm.openStart('div', group.getId('thing-group-content')).class('kawSuiteUtgContent');
    // The design becomes part of a class name, such as kawSuiteUtgContentZeroIndent, and must be
    // added before openEnd.
    rm.class(`kawSuiteUtgContent${group.getDesign()}`).openEnd();
    rm.renderControl(group.getContent()).close('div').close('div');
  },
};

export default UnifiedThingGroupRenderer;
