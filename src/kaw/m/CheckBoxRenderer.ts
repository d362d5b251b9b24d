/*
 * Writes a check box as one focusable element with the role checkbox, holding a box for the mark
 * and, if there is text, a label span that also names it for screen readers.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { CheckBox } from './CheckBox.ts';
import writeTooltip from './shared/writeTooltip.ts';

const CheckBoxRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, box: CheckBox): void {
    const text = box.getText();
    const mark = box._getMark();

    rm.openStart('div', box).class('kawMCb');
    rm.class(box.getEnabled() ? '' : 'kawMCbBgDis').class(box.getEditable() ? '' : 'kawMCbRo');
    // A disabled box gets -1, so the Tab key passes over it.
    rm.attr('tabindex', box.getEnabled() ? 0 : -1);
    writeTooltip(rm, box);
    rm.accessibilityState(box, {
      role: 'checkbox',
      selected: null,
      checked: mark,
      labelledby: text ? { value: box.getId('label'), append: true } : undefined,
    });
    rm.openEnd();

    rm.openStart('div', box.getId('CbBg')).class('kawMCbBg').class('kawMCbMark');
    // The test for 'mixed' comes first: as a non-empty string it is truthy and would otherwise
    // count as checked.
    rm.class(mark === 'mixed' ? 'kawMCbMarkMixed' : mark ? 'kawMCbMarkChecked' : '');
    rm.openEnd().close('div');
    if (text) {
      rm.openStart('span', box.getId('label'))
        .class('kawMCbLabel')
        .openEnd()
        .text(text)
        .close('span');
    }
    rm.close('div');
  },
};

export default CheckBoxRenderer;
