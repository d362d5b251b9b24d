/*
 * Lays a column of three text controls over an image. The texts and their layout are created once
 * in `init` and kept; before each rendering they take the current property values. Colour, filter
 * and background are CSS values, so they are put on the layout's DOM element after the layout has
 * rendered.
 */
import '../library.ts';
import { Text } from '../../../m/Text.ts';
import { VBox } from '../../../m/VBox.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { Control } from '../../core/Control.ts';
import ImageWithOverlayRenderer from './ImageWithOverlayRenderer.ts';

const text = { type: 'string', defaultValue: '' } as const;
const TEXT_CLASSES = ['Supertitle', 'Title', 'SubTitle'];

/** An image with up to three lines of text laid over it. */
export class ImageWithOverlay extends Control {
  static {
    declareClass(this, 'kaw.ui.integration.controls.ImageWithOverlay', {
      metadata: {
        library: 'kaw.ui.integration',
        properties: {
          supertitle: text,
          title: text,
          subTitle: text,
          verticalPosition: { type: 'kaw.m.FlexJustifyContent', defaultValue: 'Start' },
          horizontalPosition: { type: 'kaw.m.FlexAlignItems', defaultValue: 'Start' },
          /** These three are values of CSS. The background lies between image and texts. */
          textColor: text,
          textFilter: text,
          background: text,
          /** "MediumStart" indents the texts. */
          padding: text,
          /** "FadeIn" lets the texts appear gradually. */
          animation: text,
        },
        aggregations: {
          image: { type: 'kaw.m.Image', multiple: false },
          _textsLayout: { type: 'kaw.m.VBox', multiple: false, visibility: 'hidden' },
        },
      },
      renderer: ImageWithOverlayRenderer,
    });
  }

  /**
   * `declare` emits no field, so nothing that was set while `super(...)` runs is overwritten with
   * undefined.
   */
  declare _texts: Text[];

  constructor(...args: Arguments<ImageWithOverlay>) {
    super(...args);
  }

  override init(): void {
    this._texts = TEXT_CLASSES.map((name) =>
      new Text().addStyleClass(`kawUiIntImgWithOverlay${name}`),
    );
    const layout = new VBox({ renderType: 'Bare', items: this._texts });
    // The delegate sits on the layout and not on this control, so the styles also return when the
    // layout alone is rendered again and gets fresh DOM.
    layout.addEventDelegate({ onAfterRendering: () => this._styleTexts() });
    this.setAggregation('_textsLayout', layout.addStyleClass('kawUiIntImgWithOverlayLayout'));
  }

  override onBeforeRendering(): void {
    for (const [index, line] of [
      this.getSupertitle(),
      this.getTitle(),
      this.getSubTitle(),
    ].entries()) {
      // The index pairs each value with the text made for the same place in TEXT_CLASSES, so both
      // lists must keep the order supertitle, title, subtitle. An empty line is hidden rather than
      // left as a blank row.
      this._texts[index].setText(line).setVisible(!!line);
    }
    this._getTextsLayout()
      .setJustifyContent(this.getVerticalPosition())
      .setAlignItems(this.getHorizontalPosition())
      .toggleStyleClass('kawUiIntImgWithOverlayFadeIn', this.getAnimation() === 'FadeIn');
  }

  _getTextsLayout(): VBox {
    return this.getAggregation('_textsLayout')!;
  }

  _styleTexts(): void {
    // Without DOM there is nothing to style and the three calls are skipped; the next rendering of
    // the layout brings the values in.
    const style = this._getTextsLayout().getDomRef()?.style;
    style?.setProperty('color', this.getTextColor());
    style?.setProperty('filter', this.getTextFilter());
    style?.setProperty('background', this.getBackground());
  }
}

export default ImageWithOverlay;
