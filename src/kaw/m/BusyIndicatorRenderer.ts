/*
 * Writes the indicator as a progress bar for screen readers, with the icon or the busy area inside
 * and the label last. It relies on the control having prepared both inner controls.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { BusyIndicator } from './BusyIndicator.ts';
import getText from './shared/getText.ts';
import writeTooltip from './shared/writeTooltip.ts';

const BusyIndicatorRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, indicator: BusyIndicator): void {
    // Without a text of its own, the indicator is announced with a general one.
    const valuetext = indicator.getText() || getText('BUSY_INDICATOR_TEXT');

    rm.openStart('div', indicator)
      .class('kawMBusyIndicator')
      .style('font-size', indicator.getSize());
    rm.accessibilityState(indicator, { role: 'progressbar', valuetext });
    writeTooltip(rm, indicator);
    rm.openEnd();
    // Asks the property, since the image field can still hold an earlier icon.
    if (indicator.getCustomIcon()) {
      rm.renderControl(indicator._iconImage);
    } else {
      rm.openStart('div', indicator.getId('busy-area')).class('kawMBusyIndicatorBusyArea');
      rm.openEnd().close('div');
    }
    rm.renderControl(indicator._busyLabel).close('div');
  },
};

export default BusyIndicatorRenderer;
