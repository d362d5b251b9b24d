import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import RenderState from '../ui/core/rendering/RenderState.ts';
import FormattedTextRenderer from './FormattedTextRenderer.ts';
import cleanHtml from './formattedText/cleanHtml.ts';
import './library.ts';

/** Shows a text with simple markup. "%%0" in it stands for the first of its controls, and so on. */
export class FormattedText extends Control {
  static {
    declareClass(this, 'kaw.m.FormattedText', {
      metadata: {
        library: 'kaw.m',
        properties: {
          /** Whatever is not the markup of a text is taken out. */
          htmlText: { type: 'string', group: 'Data', defaultValue: '' },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
          textDirection: { type: 'kaw.ui.core.TextDirection', defaultValue: 'Inherit' },
          textAlign: { type: 'kaw.ui.core.TextAlign', defaultValue: 'Begin' },
        },
        aggregations: {
          controls: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'control' },
        },
      },
      renderer: FormattedTextRenderer,
    });
  }

  constructor(...args: Arguments<FormattedText>) {
    super(...args);
  }

  declare _cleaned: { source: string; html: string } | undefined;

  /** The controls were written ahead of the text: each goes to the first mark with its number. */
  override onAfterRendering(): void {
    this.getControls().forEach((control, index) => {
      const element = RenderState.getElementInPage(control);
      if (element) {
        this.getDomRef(`$${index}`)?.replaceWith(element);
      }
    });
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    return { description: this.getDomRef()?.textContent ?? this._getPlainText() };
  }

  _getDisplayHtml(): string {
    const source = this.getHtmlText();
    if (this._cleaned?.source !== source) {
      this._cleaned = { source, html: cleanHtml(source) };
    }
    return this._cleaned.html;
  }

  _getPlainText(): string {
    const template = document.createElement('template');
    template.innerHTML = this._getDisplayHtml();
    return template.content.textContent ?? '';
  }
}

export default FormattedText;
