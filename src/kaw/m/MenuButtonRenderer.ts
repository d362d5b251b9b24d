import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { MenuButton } from './MenuButton.ts';

const CSS_CLASS = 'kawMMenuBtn';

const MenuButtonRenderer = {
  apiVersion: 2,
  CSS_CLASS,

  render(rm: RendererInterface, button: MenuButton): void {
    rm.openStart('div', button)
      .class(CSS_CLASS)
      .class(CSS_CLASS + button.getButtonMode());
    rm.style('width', button.getWidth()).openEnd();
    rm.renderControl(button._getButtonControl()).close('div');
  },
};

export default MenuButtonRenderer;
