/** Lets long words break at the end of a line. Where to break them is left to the platform. */
import type { Control } from '../ui/core/Control.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import library from './library.ts';

export interface HyphenatedControl extends Control {
  getWrapping(): boolean;
  getWrappingType(): string;
  /** The texts of the control by the names of their places. */
  getTextsToBeHyphenated(): Record<string, string>;
}

const HyphenationSupport = {
  writeHyphenationClass(rm: RendererInterface, control: HyphenatedControl): void {
    const isHyphenated = control.getWrappingType() === library.WrappingType.Hyphenated;
    if (control.getWrapping() && isHyphenated) {
      rm.class('kawUiHyphenation');
    }
  },

  getTextForRender(control: HyphenatedControl, part: string): string {
    return control.getTextsToBeHyphenated()[part];
  },
};

export default HyphenationSupport;
