/** Writes a text field. Renderers of subclasses spread this one and replace its hooks. */

import type { Icon } from '../ui/core/Icon.ts';
import Renderer from '../ui/core/Renderer.ts';
import type { AccessibilityValues } from '../ui/core/rendering/accessibilityState.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import ValueStateSupport from '../ui/core/ValueStateSupport.ts';
import type { InputBase } from './InputBase.ts';
import writeDirection from './shared/writeDirection.ts';
import writeTooltip from './shared/writeTooltip.ts';

/**
 * Stem of the class names built here: with the suffix Disabled it gives kawMInputBaseDisabled.
 */
const CSS_CLASS = 'kawMInputBase';

const nothing = (_rm: RendererInterface, _field: InputBase): void => {};

/**
 * The steps call each other through `this`, so an object that spreads this one and replaces a hook
 * gets its own version called from the inherited steps. Calling a step detached from its object
 * breaks that. showsState and writeValueStateText are plain functions and can't be replaced this
 * way.
 */
const InputBaseRenderer = {
  apiVersion: 2,
  CSS_CLASS,

  render(rm: RendererInterface, field: InputBase): void {
    rm.openStart('div', field).class(CSS_CLASS).style('width', field.getWidth());
    rm.class(field.getEnabled() ? '' : `${CSS_CLASS}Disabled`);
    rm.class(field.getEditable() ? '' : `${CSS_CLASS}Readonly`);
    rm.class(showsState(field) ? `${CSS_CLASS}State` : '');
    // These three hooks add to the open tag of the outer div, so they have to run before
    // openEnd().
    this.addOuterClasses(rm, field);
    this.addOuterStyles(rm, field);
    this.writeOuterAttributes(rm, field);
    writeTooltip(rm, field);
    rm.openEnd();

    this.writeContent(rm, field);
    this.writeDecorations(rm, field);
    writeValueStateText(rm, field);
    rm.close('div');
  },

  /** The box with the inner element and the icons. */
  writeContent(rm: RendererInterface, field: InputBase): void {
    const wrapper = `${CSS_CLASS}ContentWrapper`;
    // An arrow function keeps `this`, so a replaced writeIcons is the one called. With no icons at
    // a position, no container is written.
    const writeIconsAt = (position: 'begin' | 'end') => {
      const icons = field._getIcons(position);
      if (icons.length) {
        this.writeIcons(rm, icons, field);
      }
    };

    rm.openStart('div', field.getId('content')).class(wrapper);
    // A shown Error gives kawMInputBaseContentWrapperError; a state that isn't shown adds no such
    // class.
    rm.class(showsState(field) ? wrapper + field.getValueState() : '');
    this.addWrapperStyles(rm, field);
    rm.openEnd();
    writeIconsAt('begin');
    this.prependInnerContent(rm, field);
    this.writeInner(rm, field);
    writeIconsAt('end');
    rm.close('div');
  },

  writeInner(rm: RendererInterface, field: InputBase): void {
    this.openInputTag(rm, field);
    rm.class(`${CSS_CLASS}Inner`);
    this.addInnerClasses(rm, field);
    if (field.getName()) {
      rm.attr('name', field.getName());
    }
    const placeholder = this.getPlaceholder(field);
    if (placeholder) {
      rm.attr('placeholder', placeholder);
      this.addPlaceholderClasses(rm, field);
    }
    // Disabled wins: a field that is neither enabled nor editable gets only the disabled attribute
    // here.
    if (!field.getEnabled()) {
      rm.attr('disabled', 'disabled');
    } else if (!field.getEditable()) {
      rm.attr('readonly', 'readonly');
    }
    writeDirection(rm, field.getTextDirection());
    rm.style('text-align', Renderer.getTextAlign(field.getTextAlign(), field.getTextDirection()));
    this.writeInnerValue(rm, field);
    this.writeAccessibilityState(rm, field);
    // The last hook that can add to the tag: endInputTag finishes it, and whatever
    // writeInnerContent writes comes after it.
    this.writeInnerAttributes(rm, field);
    this.endInputTag(rm, field);
    this.writeInnerContent(rm, field);
    this.closeInputTag(rm, field);
  },

  getInnerSuffix(): string {
    return 'inner';
  },

  getPlaceholder(field: InputBase): string {
    return field.getPlaceholder();
  },

  // openInputTag, endInputTag and closeInputTag belong together. An input is a void element
  // without content or end tag, so closeInputTag does nothing by default; a renderer that opens an
  // element with content, such as a textarea, must replace all three.
  openInputTag(rm: RendererInterface, field: InputBase): void {
    rm.voidStart('input', field.getId(this.getInnerSuffix()));
  },

  endInputTag(rm: RendererInterface, _field: InputBase): void {
    rm.voidEnd();
  },

  writeInnerValue(rm: RendererInterface, field: InputBase): void {
    // While _inPreferredUserInteraction() holds, the value from the DOM is written back, so that
    // rendering doesn't swap it for the one in the property.
    rm.attr('value', field._inPreferredUserInteraction() ? field.getDOMValue() : field.getValue());
  },

  writeIcons(rm: RendererInterface, icons: Icon[], field: InputBase): void {
    // With tabindex -1 the container can take focus from script or a click but is no tab stop.
    rm.openStart('div').class(`${CSS_CLASS}IconContainer`).attr('tabindex', -1);
    this.writeIconsAttributes(rm, field);
    this.addButtonClasses(rm, field);
    rm.openEnd();
    for (const icon of icons) {
      rm.renderControl(icon);
    }
    rm.close('div');
  },

  writeAccessibilityState(rm: RendererInterface, field: InputBase): void {
    rm.accessibilityState(field, this.getAccessibilityState(field));
  },

  // Only a shown Error counts as invalid: a shown Warning leaves that undefined, though its text
  // is still linked through describedby.
  getAccessibilityState(field: InputBase): AccessibilityValues {
    const describedBy = this.getAriaDescribedBy(field);
    return {
      role: this.getAriaRole(field),
      invalid: showsState(field) && field.getValueState() === 'Error' ? true : undefined,
      describedby: describedBy ? { value: describedBy, append: true } : undefined,
      // the element's own attributes say these
      disabled: null,
      readonly: null,
    };
  },

  getAriaRole(_field: InputBase): string {
    return 'textbox';
  },

  // The id must match the one writeValueStateText gives its div. Both ask showsState first, so the
  // reference is set only when the text is written.
  getAriaDescribedBy(field: InputBase): string {
    return showsState(field) ? `${field.getValueStateMessageId()}-sr` : '';
  },

  getLabelledByAnnouncement(_field: InputBase): string {
    return '';
  },

  getDescribedByAnnouncement(_field: InputBase): string {
    return '';
  },

  addOuterClasses: nothing,
  addOuterStyles: nothing,
  writeOuterAttributes: nothing,
  addWrapperStyles: nothing,
  prependInnerContent: nothing,
  addInnerClasses: nothing,
  addPlaceholderClasses: nothing,
  writeInnerAttributes: nothing,
  writeInnerContent: nothing,
  closeInputTag: nothing,
  writeIconsAttributes: nothing,
  addButtonClasses: nothing,
  writeDecorations: nothing,
};

export default InputBaseRenderer;

/**
 * A state counts only on a field that can be changed: Error on one where _isChangeable() is false
 * gives no state class, no text and no invalid flag.
 */
function showsState(field: InputBase): boolean {
  return field.getValueState() !== 'None' && field._isChangeable();
}

function writeValueStateText(rm: RendererInterface, field: InputBase): void {
  if (!showsState(field)) {
    return;
  }
  const formatted = field.getAggregation('_invisibleFormattedValueStateText');
  rm.openStart('div', `${field.getValueStateMessageId()}-sr`);
  // aria-hidden keeps the text out of normal reading, while a reference by aria-describedby still
  // finds it.
  rm.class('kawUiPseudoInvisibleText').attr('aria-hidden', true).openEnd();
  if (formatted?.getHtmlText()) {
    rm.renderControl(formatted);
  } else {
    // An empty text of the field falls through to the one from ValueStateSupport, and a missing
    // one there to an empty string.
    rm.text(field.getValueStateText() || (ValueStateSupport.getAdditionalText(field) ?? ''));
  }
  rm.close('div');
}
