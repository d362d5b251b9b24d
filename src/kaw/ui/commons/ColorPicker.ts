/*
 * Mixes a colour from four sliders and a text field, with colorString as the state behind them. A
 * slider's live change and a valid text both go to _pick, which stores the colour through
 * setColorString and then fires liveChange. On the way, _show writes the colour to the sliders,
 * the field and the preview. Sliders are matched to channels by position alone, so CHANNELS,
 * _mixed and _show must keep the same order.
 */
import { Color } from '../../base/color/Color.ts';
import ColorSpaces from '../../base/color/ColorSpaces.ts';
import type { InputBase } from '../../m/InputBase.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Control } from '../core/Control.ts';
import cssTypes from '../core/cssTypes.ts';
import type { RendererInterface } from '../core/rendering/RendererInterface.ts';
import getText from './getText.ts';
import { Slider } from './Slider.ts';
import { TextField } from './TextField.ts';

/**
 * Each key is also the end of a label's id and of a text key: RED gives COLORPICKER_RED.
 */
const CHANNELS = [
  { key: 'RED', max: 255 },
  { key: 'GREEN', max: 255 },
  { key: 'BLUE', max: 255 },
  { key: 'OPACITY', max: 100 },
];

/** Mixes a colour, with a slider for each channel and a field for its text. */
export class ColorPicker extends Control {
  static {
    declareClass(this, 'kaw.ui.commons.ColorPicker', {
      metadata: {
        library: 'kaw.ui.commons',
        properties: {
          /** Any text that style sheets take for a colour. */
          colorString: { type: 'string', group: 'Data', defaultValue: '' },
        },
        aggregations: {
          _sliders: { type: 'kaw.ui.commons.Slider', multiple: true, visibility: 'hidden' },
          _field: { type: 'kaw.ui.commons.TextField', multiple: false, visibility: 'hidden' },
        },
        events: {
          /** The user is picking. Channels go to 255, the hue to 360, the alpha to 1. */
          liveChange: {
            parameters: {
              r: { type: 'int' },
              g: { type: 'int' },
              b: { type: 'int' },
              h: { type: 'float' },
              alpha: { type: 'float' },
            },
          },
        },
      },
      renderer: { apiVersion: 2, render },
    });
  }

  constructor(...args: Arguments<ColorPicker>) {
    super(...args);
  }

  override init(): void {
    for (const { key, max } of CHANNELS) {
      // The id is that of the span which render writes beside the slider.
      const slider = new Slider({ max, tooltip: textOf(key), ariaLabelledBy: this.getId(key) });
      slider.attachLiveChange(() => this._pick(this._mixed()));
      this.addAggregation('_sliders', slider);
    }
    const field = new TextField({ tooltip: textOf('TEXT'), textDirection: 'LTR' });
    field.attachChange((event) => this._readField(event.getSource()));
    this.setAggregation('_field', field);
    // Brings the controls in line with the default colour, also where colorString is never set.
    this._show(this._getColor());
  }

  setColorString(text: string): this {
    // The last argument keeps the picker from being rendered anew, since _show changes what is on
    // the page in place.
    this.setProperty('colorString', text, true);
    this._show(this._getColor());
    return this;
  }

  _getColor(): Color {
    return Color.parse(this.getColorString());
  }

  /** The colour as the sliders stand. */
  _mixed(): Color {
    const [r, g, b, opacity] = this._getSliders().map((slider) => slider.getValue());
    // The slider counts in percent, the colour's alpha goes to 1: 40 gives 0.4.
    return new Color([r, g, b], opacity / 100);
  }

  _readField(field: InputBase): void {
    const text = field.getValue().trim();
    if (text && cssTypes.isColor(text)) {
      this._pick(Color.parse(text));
    } else {
      // An empty text, or one that is no colour, is dropped, and the field shows the stored colour
      // again.
      this._show(this._getColor());
    }
  }

  _pick(color: Color): void {
    const [r, g, b] = color.channels();
    // Stored before the event, so that a handler that reads colorString gets the new colour.
    this.setColorString(color.toString());
    // The hue comes as a share of the circle and leaves in degrees: a third gives 120.
    this.fireLiveChange({ r, g, b, h: ColorSpaces.rgbToHsl(r, g, b)[0] * 360, alpha: color.a });
  }

  _show(color: Color): void {
    // Opacity comes last, as in CHANNELS, in whole percent: an alpha of 0.333 gives 33.
    const values = [...color.channels(), Math.round(color.a * 100)];
    for (const [index, slider] of this._getSliders().entries()) {
      slider.setValue(values[index]);
    }
    this.getAggregation('_field')?.setValue(color.toString());
    // Before the first rendering there is no preview element; render writes the colour into it
    // then.
    this.getDomRef('preview')?.style.setProperty('background-color', color.toString());
  }

  _getSliders(): Slider[] {
    return this.getAggregation('_sliders') ?? [];
  }
}
export default ColorPicker;

function textOf(key: string): string {
  return getText(`COLORPICKER_${key}`);
}

function render(rm: RendererInterface, picker: ColorPicker): void {
  rm.openStart('div', picker).class('kawUiColorPicker').openEnd();
  for (const [index, slider] of picker._getSliders().entries()) {
    // The position finds the channel, as init adds one slider for each in this order.
    const { key } = CHANNELS[index];
    rm.openStart('div').class('kawUiColorPickerChannel').openEnd();
    rm.openStart('span', picker.getId(key)).openEnd().text(textOf(key)).close('span');
    rm.renderControl(slider).close('div');
  }
  rm.openStart('div').class('kawUiColorPickerResult').openEnd();
  rm.openStart('span', picker.getId('preview')).class('kawUiColorPickerPreview');
  rm.style('background-color', picker._getColor().toString()).openEnd().close('span');
  rm.renderControl(picker.getAggregation('_field')).close('div').close('div');
}
