/*
 * Draws a button as a coloured swatch, reusing the standard button renderer with just the
 * attributes step replaced. The colour lives in a property, from which each full rendering takes
 * it. A later change also goes straight to the drawn element, so that the swatch needs no new
 * rendering.
 */
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Button } from '../../../../ui/commons/Button.ts';
import ButtonRenderer from '../../../../ui/commons/ButtonRenderer.ts';
import cssTypes from '../../../../ui/core/cssTypes.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';

/** A swatch, which is pressed to choose its colour. */
export class ColorButton extends Button {
  static {
    declareClass(this, 'kaw.viz.controls.propertyeditor.pickers.ColorButton', {
      metadata: {
        library: 'kaw.viz.controls',
        properties: {
          /** As style sheets take it. */
          color: { type: 'any', defaultValue: '#FFFFFF' },
        },
      },
      renderer: {
        ...ButtonRenderer,

        renderButtonAttributes(rm: RendererInterface, button: ColorButton): void {
          const color = button.getColor();
          // a stored one may hold further styles
          rm.style('background-color', cssTypes.isColor(color) ? color : '').class('colorButton');
        },
      },
    });
  }

  constructor(...args: Arguments<ColorButton>) {
    super(...args);
  }

  static create(settings: ConstructorParameters<typeof ColorButton>[1]): ColorButton {
    return new ColorButton(undefined, settings);
  }

  setColor(color: string): this {
    this.setProperty('color', color, true);
    // The property was set without asking for a rendering, so the drawn element is painted by
    // hand. Before the first rendering there is none, and the renderer picks up the property
    // later.
    this.getDomRef('inner')?.style.setProperty('background-color', color);
    return this;
  }
}
export default ColorButton;
