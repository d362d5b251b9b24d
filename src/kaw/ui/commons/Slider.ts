import { Slider as MobileSlider } from '../../m/Slider.ts';
import MobileSliderRenderer from '../../m/SliderRenderer.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import type { RendererInterface } from '../core/rendering/RendererInterface.ts';
import Geometry from '../dom/Geometry.ts';
import './library.ts';

/** Picks a number. One that is not editable shows it. */
export class Slider extends MobileSlider {
  static {
    declareClass(this, 'kaw.ui.commons.Slider', {
      metadata: {
        library: 'kaw.ui.commons',
        properties: {
          editable: { type: 'boolean', defaultValue: true },
          /** What a key moves by, and to whose multiples values are rounded. */
          smallStepWidth: { type: 'float', defaultValue: 1 },
        },
      },
      renderer: {
        ...MobileSliderRenderer,

        addHandleClass(rm: RendererInterface, slider: Slider): void {
          MobileSliderRenderer.addHandleClass(rm, slider);
          rm.class('kawUiSliGrip');
        },
      },
    });
  }

  constructor(...args: Arguments<Slider>) {
    super(...args);
  }

  /** Of the rendered slider, in pixels; 0 while it has none. */
  getHeight(): number {
    const element = this.getDomRef();
    return element ? Geometry.boxOf(element).height : 0;
  }

  override _getStep(): number {
    return this.getSmallStepWidth() > 0 ? this.getSmallStepWidth() : 1;
  }

  override _moveHandle(index: number, wanted: number): boolean {
    return this.getEditable() && super._moveHandle(index, wanted);
  }
}
export default Slider;
