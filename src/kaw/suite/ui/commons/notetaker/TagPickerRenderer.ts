/*
 * Writes the picker as an outer element with the sliding panel in it, which holds the arrow, the
 * header, the input, the list and the two buttons. The open state comes from the picker, so
 * rendering again keeps an open panel open.
 */
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import getText from '../util/getText.ts';
import slidingPanel from './slidingPanel.ts';
import type { TagPicker } from './TagPicker.ts';

const CLASS = 'kawSuiteUiCommonsNoteTakerFeederSelectTag';

const TagPickerRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, picker: TagPicker): void {
    // Used twice: the header has this id, and the panel names it as its label.
    const header = picker.getId('header');
    rm.openStart('div', picker).class(CLASS).openEnd();
    // The picker looks the panel up by this id in order to slide it.
    rm.openStart('div', picker.getId('panel')).class(`${CLASS}Panel`).class('kawUiShd');
    // Adds to the tag that is still open, so it must stay before openEnd.
    slidingPanel.write(rm, picker.isOpen()).attr('role', 'group').attr('aria-labelledby', header);
    rm.openEnd();

    rm.openStart('div', picker.getId('arrow')).class(`${CLASS}Arrow`).openEnd().close('div');
    rm.openStart('div', header).class(`${CLASS}Header`).openEnd();
    rm.text(getText('NOTETAKERFEEDER_TOOLPOPUP_TITLE')).close('div');
    rm.renderControl(picker.getInput());
    rm.openStart('div').class(`${CLASS}List`).openEnd();
    rm.renderControl(picker.getAggregation('_list')).close('div');
    rm.openStart('div').class(`${CLASS}Buttons`).openEnd();
    rm.renderControl(picker.getAggregation('_apply'));
    rm.renderControl(picker.getAggregation('_cancel')).close('div');

    rm.close('div').close('div');
  },
};

export default TagPickerRenderer;
