import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import getText from './shared/getText.ts';
import TextRenderer from './TextRenderer.ts';
import './library.ts';

/** Shows plain text, on one or several lines. */
export class Text extends Control {
  static {
    declareClass(this, 'kaw.m.Text', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.ui.core.IShrinkable', 'kaw.ui.core.IFormContent'],
        properties: {
          text: { type: 'string', group: 'Data', defaultValue: '', bindable: true },
          textDirection: { type: 'kaw.ui.core.TextDirection', defaultValue: 'Inherit' },
          textAlign: { type: 'kaw.ui.core.TextAlign', defaultValue: 'Begin' },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
          wrapping: { type: 'boolean', defaultValue: true },
          wrappingType: { type: 'kaw.m.WrappingType', defaultValue: 'Normal' },
          /** 0 or less: no limit. Counts only while the text wraps. */
          maxLines: { type: 'int', defaultValue: 0 },
          /** Blanks and line breaks stay visible. */
          renderWhitespace: { type: 'boolean', defaultValue: false },
          emptyIndicatorMode: { type: 'kaw.m.EmptyIndicatorMode', defaultValue: 'Off' },
        },
      },
      renderer: TextRenderer,
    });
  }

  constructor(...args: Arguments<Text>) {
    super(...args);
  }

  /** With the flag, every line break is a single newline. */
  getText(normalizeLineBreaks = false): string {
    const text: string = this.getProperty('text') ?? '';
    return normalizeLineBreaks ? text.replace(/\r\n?/g, '\n') : text;
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    const showsIndicator = !this.getText() && this.getEmptyIndicatorMode() === 'On';
    return { description: showsIndicator ? getText('EMPTY_INDICATOR_TEXT') : this.getText() };
  }

  hasMaxLines(): boolean {
    return this.getWrapping() && this.getMaxLines() > 1;
  }

  getTextsToBeHyphenated(): Record<string, string> {
    return { main: this.getText(true) };
  }
}

export default Text;
