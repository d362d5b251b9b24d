import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Element } from '../ui/core/Element.ts';
import type { Slider } from './Slider.ts';
import decimals from './shared/decimals.ts';
import TICKMARKS from './slider/tickmarks.ts';

/** Decides how many tick marks a slider has, and hides those that have no room. */
export class ResponsiveScale extends Element {
  static {
    declareClass(this, 'kaw.m.ResponsiveScale', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.m.IScale'],
        properties: {
          /** With 0 only the limits have labels. */
          tickmarksBetweenLabels: { type: 'int', group: 'Appearance', defaultValue: 0 },
        },
      },
    });
  }

  constructor(...args: Arguments<ResponsiveScale>) {
    super(...args);
  }

  /** For subclasses and owners to give: the text that stands for a value. */
  getLabel?(value: string | number, slider: Slider): string;

  /** With the marks at both limits. Each lies on a step, and they are equally far apart. */
  calcNumberOfTickmarks(range: number, step: number, most: number): number {
    const steps = Math.floor(decimals.round(range / step, 10));
    return this._runStepsOptimization(Math.max(1, Math.min(steps, most - 1)), steps) + 1;
  }

  /** True for the labels to hide, so that the others are far enough apart. Those at the limits stay. */
  getHiddenTickmarksLabels(
    width: number,
    count: number,
    distance: number,
    least: number,
  ): boolean[] {
    const stride = distance > 0 ? Math.ceil(least / distance) : 1;
    return Array.from({ length: count }, (_, index) => {
      const isInner = index > 0 && index < count - 1;
      return isInner && (index % stride !== 0 || width - index * distance < least);
    });
  }

  handleResize({ control }: { control: Slider }): void {
    const strip = control.getDomRef()?.querySelector<HTMLElement>('.kawMSliderTickmarks');
    const width = strip?.offsetWidth;
    if (!strip || !width) {
      return;
    }
    const ticks = [...strip.querySelectorAll<HTMLElement>('.kawMSliderTick')];
    const labels = [...strip.querySelectorAll<HTMLElement>('.kawMSliderTickLabel')];
    const { SMALL, WITH_LABEL } = TICKMARKS.MIN_SIZE;
    const fits = width / ticks.length >= SMALL;
    const distance = (width * Number.parseFloat(labels[1].style[control._getStartSide()])) / 100;
    const crowded = this.getHiddenTickmarksLabels(width, labels.length, distance, WITH_LABEL);

    for (const tick of ticks) {
      tick.style.visibility = fits ? '' : 'hidden';
    }
    for (const [index, label] of labels.entries()) {
      const isHidden = crowded[index] && !fits;
      const tick = (label.nextElementSibling ?? label.previousElementSibling) as HTMLElement;
      label.style.display = isHidden ? 'none' : '';
      tick.style.visibility = isHidden ? 'hidden' : '';
    }
  }

  /** The first count, from the given one downwards, that divides the range into whole parts. */
  _runStepsOptimization(count: number, range: number): number {
    let parts = count;
    while (parts > 1 && !Number.isInteger(range / parts)) {
      parts--;
    }
    return parts;
  }
}
export default ResponsiveScale;
