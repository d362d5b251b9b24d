/** The popup above a slider that shows the value of each handle. Loaded when it is first shown. */
import { Popup } from '../../ui/core/Popup.ts';
import type { Slider } from '../Slider.ts';
import { SliderTooltip } from '../SliderTooltip.ts';
import type { SliderTooltipBase } from '../SliderTooltipBase.ts';
import { SliderTooltipContainer } from '../SliderTooltipContainer.ts';

export class SliderTooltips {
  private readonly slider: Slider;
  private readonly container = new SliderTooltipContainer();
  private readonly popup = new Popup(this.container, false, false, false);
  private readonly defaults: SliderTooltip[];

  constructor(slider: Slider) {
    this.slider = slider;
    this.defaults = slider._getValues().map((_, index) => this.createDefault(index));
    this.container.addDelegate({
      // The places are styles on an element of the container, which is there only after rendering.
      onAfterRendering: () => this.place(),
      onfocusout: ({ relatedTarget }) => this.closeUnlessFocused(relatedTarget),
    });
  }

  open(): void {
    if (!this.popup.isOpen()) {
      // The custom tooltips may have changed since the last opening, so the container is filled
      // anew.
      this.container.removeAllAssociatedTooltips();
      for (const tooltip of this.getTooltips()) {
        this.container.addAssociatedTooltip(tooltip);
      }
      this.update();
      this.popup.open(0, 'begin bottom', 'begin top', this.slider, null, 'flip', true);
    }
  }

  /**
   * Without an element, as when the focus leaves the page, contains(null) is false for both parts
   * and the popup closes.
   */
  closeUnlessFocused(focused: Element | null = null): void {
    if (![this.slider, this.container].some((part) => part.getDomRef()?.contains(focused))) {
      this.popup.close(0);
    }
  }

  update(): void {
    const { slider } = this;
    const values = slider._getValues();
    const width = slider.getDomRef()?.offsetWidth;
    this.container.setEnabled(slider.getEnabled()).setWidth(width ? `${width}px` : '');
    // Only the defaults take these settings from the slider; custom tooltips are given the value
    // alone.
    for (const tooltip of this.defaults) {
      tooltip.setEditable(slider.getInputsAsTooltips()).setStep(slider._getStep());
    }
    for (const [index, tooltip] of this.getTooltips().entries()) {
      tooltip.setValue(values[index]);
    }
    this.place();
  }

  /** Each above its handle. */
  private place(): void {
    const { slider } = this;
    const style = this.container.getDomRef('container')?.style;
    // The names count from 1: the second handle sets --kawMSliderPlace2.
    for (const [index, value] of slider._getValues().entries()) {
      style?.setProperty(`--kawMSliderPlace${index + 1}`, `${slider._getPercentOfValue(value)}%`);
    }
  }

  /**
   * An index of -1, from a key pressed off the handles, finds no tooltip and does nothing.
   */
  edit(index: number): void {
    if (this.slider.getInputsAsTooltips()) {
      this.getTooltips()[index]?.focus();
    }
  }

  destroy(): void {
    this.popup.destroy();
    this.container.destroy();
  }

  /**
   * Custom tooltips replace the defaults by index. With one of them on a range slider the second
   * handle keeps its default, and those beyond the handles are left out.
   */
  private getTooltips(): SliderTooltipBase[] {
    const custom = this.slider.getCustomTooltips();
    return this.defaults.map((tooltip, index) => custom[index] ?? tooltip);
  }

  private createDefault(index: number): SliderTooltip {
    const { slider } = this;
    // The handle may come to rest at another value than the typed one, so update() writes the
    // values back into the tooltips.
    const tooltip = new SliderTooltip().attachChange((event) => {
      slider._commitHandle(index, event.getParameter('value'));
      this.update();
    });
    // The handle is looked up at each key, as rendering may have replaced its element.
    const goBack = () => document.getElementById(slider._getHandleIds()[index])?.focus();
    tooltip.addEventDelegate({
      onkawenter: goBack,
      onkawescape: goBack,
      // the browser goes on from there, and not from the end of the page, where popups stand
      onkawtabnext: goBack,
      onkawtabprevious: goBack,
    });
    this.container.addDependent(tooltip);
    return tooltip;
  }
}

export default SliderTooltips;
