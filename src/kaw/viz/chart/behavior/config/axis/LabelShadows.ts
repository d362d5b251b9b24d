import Constants from '../../../../framework/common/util/Constants.ts';
import NameColorUtils from '../../../../framework/common/util/NameColorUtils.ts';
import pointerInUse from '../../../../framework/common/util/pointerInUse.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';

/**
 * Shades the background of the axis label that is hovered or pressed, one label at a time. The axis is
 * the path of its properties; where it has no colour for a shadow, the label stays as it is.
 */

declare module '../../../../framework/interaction/events.ts' {
  interface InteractionStatuses {
    /** The label that the pointer has last been on, until the hover effects are cleaned. */
    shadedAxisLabel: Element;
  }
}

const { HOVER_SHADOW, FOCUS_SHADOW } = Constants.CSS.CLASS;

const LabelShadows = {
  /** The keyboard has a mark of its own. */
  hover(label: Element, axis: string, service: InteractionService, byKeyboard = false): void {
    const color = service.getProperties().get<string | null>(`${axis}.hoverShadow.color`);
    shade(label, HOVER_SHADOW, color && byKeyboard ? 'transparent' : color, service);
  },

  press(label: Element, axis: string, service: InteractionService): void {
    shade(
      label,
      FOCUS_SHADOW,
      service.getProperties().get(`${axis}.mouseDownShadow.color`),
      service,
    );
  },

  /** A mouse still hovers over the label; a finger is gone. */
  release(label: Element, axis: string, service: InteractionService): void {
    if (pointerInUse.isFinger()) {
      LabelShadows.clear(service);
    } else {
      LabelShadows.hover(label, axis, service);
    }
  },

  clear(service: InteractionService): void {
    const background = service.getStatus('shadedAxisLabel')?.querySelector('rect');

    background?.setAttribute('fill', 'transparent');
    background?.classList.remove(HOVER_SHADOW, FOCUS_SHADOW);
    service.removeStatus('shadedAxisLabel');
  },
};

function shade(
  label: Element,
  name: string,
  color: string | null | undefined,
  service: InteractionService,
): void {
  const background = label.querySelector('rect');

  LabelShadows.clear(service);
  service.setStatus('shadedAxisLabel', label);
  if (color) {
    const fillColor = NameColorUtils.convertColor(color);

    background?.setAttribute('fill', service.getEffectManager().register({ fillColor }));
    background?.classList.add(name);
  }
}

export default LabelShadows;
