/**
 * A text for screen readers. Nobody sees it; other controls refer to it by its id. It is rendered as
 * part of a control, or stands in the static area of the page.
 */
import Localization from '../../base/i18n/Localization.ts';
import type { ResourceBundle } from '../../base/i18n/ResourceBundle.ts';
import Log from '../../base/Log.ts';
import encodeXML from '../../base/security/encodeXML.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Control } from './Control.ts';
import ControlBehavior from './ControlBehavior.ts';
import InvisibleTextRenderer from './InvisibleTextRenderer.ts';
import { Lib } from './Lib.ts';
import StaticArea from './StaticArea.ts';

/** The shared texts, by the name of the library, "|" and the key of the text. */
const sharedTexts = new Map<string, InvisibleText>();

export class InvisibleText extends Control {
  static {
    declareClass(this, 'kaw.ui.core.InvisibleText', {
      metadata: {
        library: 'kaw.ui.core',
        publicMethods: ['toStatic'],
        properties: { text: { type: 'string', defaultValue: '' } },
      },
      renderer: InvisibleTextRenderer,
    });
  }

  constructor(...args: Arguments<InvisibleText>) {
    super(...args);
  }

  /**
   * Id of a text of a library that many controls refer to. It is made on first use, stays, and follows
   * the language. Empty when there is no output for screen readers.
   */
  static getStaticId(library: string, textKey: string): string {
    if (!ControlBehavior.isAccessibilityEnabled() || !textKey) {
      return '';
    }
    const key = `${library}|${textKey}`;
    let control = sharedTexts.get(key);
    if (!control) {
      if (sharedTexts.size === 0) {
        Localization.attachChange(translateShared);
      }
      control = new InvisibleText().setText(getLibraryText(key)).toStatic();
      control._sOwnerId = undefined;
      sharedTexts.set(key, control);
    }
    return control.getId();
  }

  /** Shows at once, without a rendering. */
  setText(text: string | null | undefined): this {
    this.setProperty('text', text, true);
    const node = this.getDomRef();
    if (node) {
      node.textContent = this.getText();
    }
    return this;
  }

  getRendererMarkup(): string {
    const id = encodeXML(this.getId());
    const text = encodeXML(this.getText() || '');
    return `<span id="${id}" data-kaw-ui="${id}" class="kawUiInvisibleText" aria-hidden="true">${text}</span>`;
  }

  /** Puts the text into the static area, from where it goes with the control. */
  toStatic(): this {
    try {
      const area = StaticArea.getDomRef();
      if (!area.contains(this.getDomRef())) {
        area.insertAdjacentHTML('beforeend', this.getRendererMarkup());
      }
      this.bOutput = true;
    } catch {
      // the page is still being loaded
      this.placeAt(StaticArea.STATIC_UIAREA_ID);
    }
    return this;
  }

  override exit(): void {
    const node = this.getDomRef();
    if (node && StaticArea.contains(node)) {
      node.remove();
    }
    super.exit();
  }

  override setBusy(): this {
    return refuse(this, 'Property busy');
  }

  override setBusyIndicatorDelay(): this {
    return refuse(this, 'Property busy');
  }

  override setBusyIndicatorSize(): this {
    return refuse(this, 'Property busy');
  }

  override setVisible(): this {
    return refuse(this, 'Property visible');
  }

  override setTooltip(): this {
    return refuse(this, 'Aggregation tooltip');
  }
}
export default InvisibleText;

function refuse<Text extends InvisibleText>(control: Text, subject: string): Text {
  Log.warning(`${subject} is not supported by control kaw.ui.core.InvisibleText.`);
  return control;
}

function getLibraryText(key: string): string {
  const separator = key.indexOf('|');
  const textKey = key.slice(separator + 1);
  // a library need not have texts
  const bundle: ResourceBundle | undefined = Lib.getResourceBundleFor(key.slice(0, separator));
  return bundle?.getText(textKey) ?? textKey;
}

function translateShared(): void {
  for (const [key, control] of sharedTexts) {
    control.setText(getLibraryText(key));
  }
}
