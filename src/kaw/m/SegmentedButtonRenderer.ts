/*
 * Writes the control as a list box with the visible items as its options. The selected id and the
 * usable items are asked once before the loop, so all options are judged by the same state.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { SegmentedButton } from './SegmentedButton.ts';
import renderTextPart from './shared/renderTextPart.ts';
import writeTooltip from './shared/writeTooltip.ts';

const SegmentedButtonRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, button: SegmentedButton): void {
    const selectedId = button.getSelectedItem();
    const usable = button._getUsableItems();
    // The selected item is the tab stop unless it is disabled; then the first usable one stands
    // in, so that the keyboard still finds a way in. If none is usable, all items get -1.
    const tabStop = usable.find((item) => item.getId() === selectedId) ?? usable[0];
    rm.openStart('ul', button).class('kawMSegB').style('width', button.getWidth());
    writeTooltip(rm, button);
    rm.accessibilityState(button, { role: 'listbox', orientation: 'horizontal' }).openEnd();

    for (const item of button._getVisibleItems()) {
      const selected = item.getId() === selectedId;
      const disabled = !usable.includes(item);
      rm.openStart('li', item)
        .class('kawMSegBBtn')
        .attr('tabindex', item === tabStop ? 0 : -1);
      rm.class(selected ? 'kawMSegBBtnSel' : '').class(disabled ? 'kawMSegBBtnDis' : '');
      writeTooltip(rm, item);
      rm.accessibilityState({ role: 'option', selected, disabled: disabled || null }).openEnd();
      if (item.getIcon()) {
        rm.icon(item.getIcon());
      }
      renderTextPart(rm, item.getId('text'), 'kawMSegBBtnText', item.getText());
      rm.close('li');
    }
    rm.close('ul');
  },
};

export default SegmentedButtonRenderer;
