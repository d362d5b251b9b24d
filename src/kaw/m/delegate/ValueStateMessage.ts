/** The small popup under a focused field that says what its value state means. */
import type { Control } from '../../ui/core/Control.ts';
import type { ValueState } from '../../ui/core/library.ts';
import type { Popup } from '../../ui/core/Popup.ts';
import { RenderManager } from '../../ui/core/RenderManager.ts';
import StaticArea from '../../ui/core/StaticArea.ts';
import ValueStateSupport from '../../ui/core/ValueStateSupport.ts';
import type { FormattedText } from '../FormattedText.ts';

export interface FieldWithValueState extends Control {
  iOpenMessagePopupDuration?: number;
  getValueState(): ValueState;
  getValueStateText(): string;
  getFormattedValueStateText?(): FormattedText | null;
  getValueStateMessageId(): string;
  getDomRefForValueStateMessage(): HTMLElement | null;
}

/**
 * These states have no text, and their element gets the class for invisible text.
 */
const isSilent = (state: ValueState) => state === 'None' || state === 'Success';

export class ValueStateMessage {
  /**
   * Null after `destroy`. From then on `open` does nothing, and `getPopup` and `createDom` answer
   * null.
   */
  private field: FieldWithValueState | null;
  private popup: Popup | undefined;

  constructor(field: FieldWithValueState | null) {
    this.field = field;
  }

  getId(): string {
    return this.field?.getValueStateMessageId() ?? '';
  }

  /** Shows the state and text of this moment, also where the message is open already. */
  open(): void {
    const { field } = this;
    const anchor = field?.getDomRefForValueStateMessage();
    if (!field || !anchor) {
      return;
    }
    // Closing comes before the new element is added: the closed handler removes an element by its
    // id, and old and new share the same one.
    this.close();
    // a formatted text finds the places of its links only in the document
    const element = StaticArea.getDomRef().appendChild(this.createDom()!);
    this.createFormattedTextDOM(this._getValueStateText(field, field.getValueState()), element);
    const popup = this.createPopup().setContent(element);
    // beside a narrow field it may have no room on either side
    const collision = 'flipfit flip';
    popup.open(this.getOpenDuration(), 'begin top', 'begin bottom', anchor, null, collision, true);
  }

  close(): void {
    this.popup?.close(0);
  }

  destroy(): void {
    this.close();
    this.popup?.destroy();
    this.popup = undefined;
    this.field = null;
  }

  getPopup(): Popup | null {
    // Creates the popup on demand, even if no message has been opened yet.
    return this.field && this.createPopup();
  }

  /**
   * The popup is made once, and its handlers keep the id of that first call. A later call with
   * another id gets the same popup, still tied to the first id.
   */
  createPopup(id = this.getId()): Popup {
    if (!this.popup) {
      // Loaded when the first popup is needed, as the import above brings in only the type.
      const PopupClass = kaw.ui.requireSync('kaw/ui/core/Popup');
      this.popup = new PopupClass(document.createElement('span'), false, false, false);
      this.popup.attachClosed(() => document.getElementById(id)?.remove());
      this.popup.attachOpened(() =>
        document.getElementById(id)?.style.setProperty('z-index', `${this._getCorrectZIndex()}`),
      );
    }
    return this.popup;
  }

  getOpenDuration(): number {
    return this.field?.iOpenMessagePopupDuration ?? 0;
  }

  /** Holds a plain text already; a formatted one is added by `createFormattedTextDOM`. */
  createDom(): HTMLElement | null {
    if (!this.field) {
      return null;
    }
    const state = this.field.getValueState();
    const text = this._getValueStateText(this.field, state);
    const element = document.createElement('div');
    element.id = this.getId();
    element.className = isSilent(state)
      ? 'kawUiInvisibleText'
      : `kawMValueStateMessage kawMValueStateMessage${state}`;
    element.setAttribute('role', 'presentation');
    // Keeps assistive technology from meeting the message as content of the page. An
    // `aria-describedby` can still refer to the text by its id, since it may point to hidden
    // elements.
    element.setAttribute('aria-hidden', 'true');
    if (typeof text === 'string') {
      const span = element.appendChild(document.createElement('span'));
      span.id = `${element.id}-text`;
      span.textContent = text;
    }
    return element;
  }

  createFormattedTextDOM(text: string | FormattedText, container: HTMLElement): void {
    if (typeof text === 'string') {
      return;
    }
    const manager = new RenderManager();
    try {
      manager.render(text, container);
    } finally {
      // Released also when rendering throws.
      manager.destroy();
    }
    // Gives a formatted text the id that the span of a plain one has, so that references work for
    // both.
    container.lastElementChild?.setAttribute('id', `${this.getId()}-text`);
  }

  _getValueStateText(field: FieldWithValueState, state: ValueState): string | FormattedText {
    if (isSilent(state)) {
      return '';
    }
    // A formatted text counts only if it has content. Otherwise the field's plain text is taken,
    // and if that is empty too, the general text for the state, or an empty string.
    const formatted = field.getFormattedValueStateText?.();
    return formatted?.getHtmlText()
      ? formatted
      : field.getValueStateText() || (ValueStateSupport.getAdditionalText(field) ?? '');
  }

  /** Just above the popups that the field lies in, so that it covers none that open later. */
  _getCorrectZIndex(): number {
    let highest = 0;
    for (let node = this.field?.getDomRef(); node; node = node.parentElement) {
      // Only inline styles are read, and a value that is no number, such as "auto", counts as 0.
      // With ancestors at 10 and 45 the message gets 46; with none it gets 1.
      highest = Math.max(highest, Number(node.style.zIndex) || 0);
    }
    return highest + 1;
  }
}

export default ValueStateMessage;
