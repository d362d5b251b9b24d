/*
 * Writes an input field by spreading the base renderer and replacing some of its hooks. The
 * inherited render calls them in its own order: outer classes and attributes, the wrapper's width,
 * attributes of the inner element, then the description after the box. The accessibility methods
 * start from the base's results and add further ids and popup values.
 */
import Localization from '../base/i18n/Localization.ts';
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import type { AccessibilityValues } from '../ui/core/rendering/accessibilityState.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import Device from '../ui/Device.ts';
import boundType from './datePicker/boundType.ts';
import type { Input } from './Input.ts';
import InputBaseRenderer from './InputBaseRenderer.ts';

const InputRenderer = {
  ...InputBaseRenderer,

  addOuterClasses(rm: RendererInterface, input: Input): void {
    rm.class('kawMInput').class(input.getDescription() ? 'kawMInputWithDescription' : '');
  },

  writeOuterAttributes(rm: RendererInterface, input: Input): void {
    rm.attr('data-zt5-accesskey', input.getProperty('accesskey'));
  },

  addWrapperStyles(rm: RendererInterface, input: Input): void {
    rm.style('width', input.getDescription() ? input.getFieldWidth() : null);
  },

  writeInnerAttributes(rm: RendererInterface, input: Input): void {
    const isNumber = input.getType() === 'Number';
    // an element for numbers stays empty for "1,234.5", and gives a German "1,234" as "1.234"
    const isFormatted = isNumber && (input._needsTextElement || boundType.isLocalNumber(input));
    rm.attr('type', isFormatted ? 'text' : input.getType().toLowerCase());
    if (isNumber) {
      if (!isFormatted) {
        // Without this the browser assumes a step of 1, and 1.5 would count as invalid.
        rm.attr('step', 'any');
      } else {
        // Called on InputRenderer by name, so a version replaced in a spread copy isn't used here.
        InputRenderer.writeNumberPad(rm);
      }
      // A number keeps its left-to-right order in a right-to-left page but is aligned to the
      // right.
      if (Localization.getRTL()) {
        rm.attr('dir', 'ltr').style('text-align', 'right');
      }
    }
    if (input.getShowSuggestion() || input.getShowValueStateMessage()) {
      rm.attr('autocomplete', 'off');
    }
    // The base writes readonly only for fields that aren't editable; an editable one gets it here
    // when _opensDialog() or _isValueHelpOnly() holds.
    if (input._opensDialog() || (input._isValueHelpOnly() && input._isChangeable())) {
      rm.attr('readonly', 'readonly');
    }
  },

  /** The pad of iPhones has no minus sign, and its separator may be another than the field's: it is for counts. */
  writeNumberPad(rm: RendererInterface, isCount = false): void {
    if (isCount || !Device.os.ios) {
      rm.attr('inputmode', 'decimal');
    }
  },

  writeDecorations(rm: RendererInterface, input: Input): void {
    if (input.getDescription()) {
      rm.openStart('span', input.getId('descr')).class('kawMInputDescriptionText').openEnd();
      rm.text(input.getDescription()).close('span');
    }
  },

  getAriaRole(): string {
    return '';
  },

  getAriaDescribedBy(input: Input): string {
    const idOfText = (key: string) => InvisibleText.getStaticId('kaw.m', key);
    const hasHelp = input._showsValueHelp();
    // Empty and false entries drop out: a field with a description and value help but no shown
    // state gives the id of its description and that of INPUT_VALUEHELP, parted by a space.
    const ids = [
      InputBaseRenderer.getAriaDescribedBy(input),
      input.getDescription() && input.getId('descr'),
      hasHelp && idOfText('INPUT_VALUEHELP'),
      hasHelp && input.getValueHelpOnly() && idOfText('INPUT_DISABLED'),
    ];
    return ids.filter(Boolean).join(' ');
  },

  // call(this) makes the base use the role and ids of this renderer; called plainly on
  // InputBaseRenderer it would give the role textbox and only the id of the state text.
  getAccessibilityState(input: Input): AccessibilityValues {
    return {
      ...InputBaseRenderer.getAccessibilityState.call(this, input),
      haspopup: input.getShowSuggestion() && input._isChangeable() ? 'dialog' : undefined,
      activedescendant: input._popup.popover?.getActiveDescendantId(),
    };
  },
};

export default InputRenderer;
