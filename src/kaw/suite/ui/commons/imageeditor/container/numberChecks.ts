/** Typed numbers reach the editor only within their limits. */
import type { Input } from '../../../../../m/Input.ts';
import { Slider } from '../../../../../m/Slider.ts';
import type { EventOf } from '../../../../../ui/base/declared.ts';
import getText from '../../util/getText.ts';
import type { ImageEditorContainer } from '../ImageEditorContainer.ts';

/**
 * Both ends are allowed values.
 */
export interface Limits {
  min: number;
  max: number;
}

export type NumberEvent = EventOf<Input, 'change'> | EventOf<Slider, 'liveChange'>;

const numberChecks = {
  /**
   * For fields and sliders: answers the number that is in force now. What is no number in the limits
   * leaves the last accepted one, and a hint.
   */
  accept(container: ImageEditorContainer, limits: Limits, event: NumberEvent): number {
    container._resetValueStates();
    const value: number | string | undefined = event.getParameters().value;
    // A number is taken as it is, while text is cut to its leading integer: "12.7" gives 12. Empty
    // text gives NaN, which constrain() refuses.
    const number = typeof value === 'number' ? value : Number.parseInt(value ?? '', 10);
    return constrain(container, number, limits, event.getSource());
  },

  /** For the fields of the crop area, whose limits depend on the picture. */
  onCropSizeChange(
    container: ImageEditorContainer,
    dimension: 'width' | 'height',
    event: EventOf<Input, 'change'>,
  ): void {
    const { _model: model } = container;
    const editor = container._editor;
    const { width, height }: Record<string, number> = model.getProperty('/crop');
    // Text without a number counts as 0, which is refused whenever the minimum is above that.
    const typed = Number.parseInt(event.getParameter('value') ?? '', 10) || 0;
    const isKept = editor.getKeepCropAspectRatio();
    const isWidth = dimension === 'width';
    const [min, max] = isWidth
      ? [editor._getMinCropAreaWidth(true), editor._getMaxCropAreaWidth(true)]
      : [editor._getMinCropAreaHeight(true), editor._getMaxCropAreaHeight(true)];

    container._resetValueStates();
    if (typed > max || typed < min) {
      // Puts the size that is still in force back into the field, in place of the refused text.
      event.getSource().setValue(String(isWidth ? width : height));
      model.setProperty(`/crop/${dimension}ValueState`, 'Warning');
      model.setProperty(`/crop/${dimension}ValueStateText`, badNumber(min, max));
    } else if (isWidth) {
      // With a kept ratio the other side follows from the present proportions: for an area of 400
      // x 200, typing 300 gives 300 * 200 / 400 = 150.
      container._tools.Crop.setSize(typed, isKept ? (typed * height) / width : height);
    } else {
      container._tools.Crop.setSize(isKept ? (typed * width) / height : width, typed);
    }
  },
};

function constrain(
  { _model: model }: ImageEditorContainer,
  value: number,
  { min, max }: Limits,
  control: Input | Slider,
): number {
  const pathOf = (name: string) => control.getBindingPath(name);
  // The value of the control has to be bound, since this path is where the last accepted number is
  // read and the new one written.
  const path = pathOf('value')!;
  let accepted = value;

  // Written as a negation so that NaN is refused too: each comparison with NaN is false, so
  // testing for "too small or too large" would let it through.
  if (!(value >= min && value <= max)) {
    accepted = Number(model.getProperty(path));
    model.setProperty(pathOf('valueState') ?? '', 'Warning');
    model.setProperty(pathOf('valueStateText') ?? '', badNumber(min, max));
  }
  // After a refusal the model already holds this number, so writing it may change nothing there.
  // The control is therefore set directly as well, to replace what was typed.
  model.setProperty(path, accepted);
  if (control instanceof Slider) {
    control.setValue(accepted);
  } else {
    control.setValue(String(accepted));
  }
  return accepted;
}

function badNumber(min: number, max: number): string {
  return getText('IMGEDITOR_BAD_NUMBER', [String(min), String(max)]);
}

export default numberChecks;
