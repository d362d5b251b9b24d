import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import getText from './shared/getText.ts';
import TextRenderer from './TextRenderer.ts';
import './library.ts';

/** The usual height of a line, in font sizes. */
const NORMAL_LINE_HEIGHT = 1.2;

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

  /** Off for a text whose styles change: its line height is then measured each time. */
  declare cacheLineHeight: boolean;
  declare _lineHeight: number | undefined;

  constructor(...args: Arguments<Text>) {
    super(...args);
  }

  override init(): void {
    this.cacheLineHeight = true;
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

  /** In pixels, of the root or another element of the text; 0 while it is unknown. */
  getLineHeight(element = this.getDomRef()): number {
    if (!this.cacheLineHeight || !this._lineHeight) {
      this._lineHeight = element ? measureLineHeight(element) : 0;
    }
    return this._lineHeight;
  }

  /** The height of as many lines as the text may have. */
  getClampHeight(element = this.getDomRef()): number {
    return Math.ceil(this.getMaxLines() * this.getLineHeight(element));
  }

  getTextsToBeHyphenated(): Record<string, string> {
    return { main: this.getText(true) };
  }
}

function measureLineHeight(element: HTMLElement): number {
  const { lineHeight, fontSize } = getComputedStyle(element);
  if (lineHeight.endsWith('px')) {
    return Number.parseFloat(lineHeight);
  }
  const fontPixels = fontSize.endsWith('px') ? Number.parseFloat(fontSize) : 0;
  return fontPixels * (Number(lineHeight) || NORMAL_LINE_HEIGHT);
}

export default Text;
