/*
 * Writes the markup of a text area by replacing some of the hooks taken over from
 * `InputBaseRenderer`. The field is a `textarea`, so its value is written as content between the
 * tags and not as an attribute. A growing area also gets a mirror element, which `TextArea` keeps
 * filled with the current text.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import InputBaseRenderer from './InputBaseRenderer.ts';
import type { TextArea } from './TextArea.ts';

const TextAreaRenderer = {
  ...InputBaseRenderer,

  addOuterClasses(rm: RendererInterface, area: TextArea): void {
    rm.class('kawMTextArea');
    rm.class(area.getShowExceededText() ? 'kawMTextAreaWithCounter' : '');
    rm.class(area.getHeight() ? 'kawMTextAreaWithHeight' : '');
  },

  addOuterStyles(rm: RendererInterface, area: TextArea): void {
    // on paper it is the least height
    rm.style('height', area.getHeight()).style('--kawMTextAreaHeight', area.getHeight());
  },

  prependInnerContent(rm: RendererInterface, area: TextArea): void {
    if (area.getGrowing()) {
      rm.openStart('div', area.getId('hidden')).class('kawMTextAreaMirror');
      rm.style('min-height', `calc(${area.getRows()}lh + 1rem)`).openEnd();
      // The blank creates the text node that `_followText` looks up as `firstChild` and then
      // overwrites; with an empty mirror it would find nothing to update.
      rm.text('\u00a0').close('div');
    }
  },

  openInputTag(rm: RendererInterface, area: TextArea): void {
    rm.openStart('textarea', area.getId(this.getInnerSuffix()));
  },

  addInnerClasses(rm: RendererInterface, area: TextArea): void {
    rm.class('kawMTextAreaInner').class(area.getGrowing() ? 'kawMTextAreaGrow' : '');
  },

  // Empty on purpose: a `textarea` has no `value` attribute, and `writeInnerContent` writes the
  // text.
  writeInnerValue(): void {},

  writeInnerAttributes(rm: RendererInterface, area: TextArea): void {
    if (area.getWrapping() !== 'None') {
      rm.attr('wrap', area.getWrapping());
    }
    // The browser's own limit would stop the typing that `showExceededText` permits, so the two
    // exclude each other.
    if (area.getMaxLength() && !area.getShowExceededText()) {
      rm.attr('maxlength', area.getMaxLength());
    }
    rm.attr('rows', area.getRows()).attr('cols', area.getCols());
  },

  endInputTag(rm: RendererInterface): void {
    rm.openEnd();
  },

  writeInnerContent(rm: RendererInterface, area: TextArea): void {
    rm.text(area.getValue());
  },

  closeInputTag(rm: RendererInterface): void {
    rm.close('textarea');
  },

  writeDecorations(rm: RendererInterface, area: TextArea): void {
    // `TextArea.onBeforeRendering` keeps this aggregation only while `showExceededText` and a
    // `maxLength` are both set.
    rm.renderControl(area.getAggregation('_counter'));
  },

  getAriaRole(): string {
    return '';
  },
};

export default TextAreaRenderer;
