/** How a text field tells its value state: the message with its links, and what screen readers hear. */
import { Timers } from '../../base/util/Timers.ts';
import type { Control } from '../../ui/core/Control.ts';
import { InvisibleMessage } from '../../ui/core/InvisibleMessage.ts';
import { ValueStateMessage } from '../delegate/ValueStateMessage.ts';
import type { InputBase } from '../InputBase.ts';

/** A link control of a formatted text, or a link in its markup. */
export type ValueStateLink = Control | HTMLElement;

const COPY = '_invisibleFormattedValueStateText';

export class FieldValueState {
  readonly message: ValueStateMessage;
  links: ValueStateLink[] = [];
  /** The plain text as it was last rendered. */
  lastText = '';
  isAnnouncementDue = false;

  private readonly field: InputBase;
  private readonly timers = new Timers();

  constructor(field: InputBase) {
    this.field = field;
    this.message = new ValueStateMessage(field);
  }

  /** After the current event, which may yet move the focus or open a picker. */
  open(): void {
    this.timers.restart('open', () => {
      this.message.open();
      this.links = [];
      this.attachLinkPress();
    });
  }

  readonly close = (): void => {
    this.timers.stop('open');
    this.message.close();
  };

  destroy(): void {
    this.timers.stopAll();
    this.message.destroy();
  }

  getLinks(): ValueStateLink[] {
    return this.links.length
      ? this.links
      : (this.field.getFormattedValueStateText()?.getControls() ?? []);
  }

  /** A pressed link closes the message, once it has done its own work. */
  attachLinkPress(): void {
    for (const link of this.getLinks()) {
      elementOf(link)?.addEventListener('click', this.closeSoon);
    }
  }

  /** A link in the markup of a formatted text becomes known by this question. */
  isLink(target: HTMLElement | null | undefined): boolean {
    const links = this.getLinks();
    if (links.length) {
      return !!target && links.some((link) => elementOf(link) === target);
    }
    if (target?.tagName !== 'A' || !target.parentElement?.classList.contains('kawMFT')) {
      return false;
    }
    this.links = [target];
    this.attachLinkPress();
    return true;
  }

  beforeRendering(): void {
    const { field } = this;
    const formatted = field.getFormattedValueStateText();
    const isNewMarkup = formatted?.getHtmlText() !== field.getAggregation(COPY)?.getHtmlText();
    const inner = field.getValueState() === 'Error' && field.getFocusDomRef();
    if (inner) {
      this.isAnnouncementDue =
        !inner.hasAttribute('aria-invalid') ||
        isNewMarkup ||
        field.getValueStateText() !== this.lastText;
    }
    // an element that is taken away reports no loss of the focus
    if (!field.getVisible()) {
      this.close();
    }
    if (isNewMarkup) {
      field.destroyAggregation(COPY).setAggregation(COPY, formatted?.clone() ?? null);
    }
  }

  afterRendering(): void {
    const { field } = this;
    if (this.isAnnouncementDue && field.hasStyleClass('kawMFocus')) {
      const text = document.getElementById(`${this.message.getId()}-sr`)?.textContent;
      if (text) {
        InvisibleMessage.getInstance().announce(text, 'Polite');
      }
      this.isAnnouncementDue = false;
    }
    if (field._hasFocus()) {
      if (field.shouldValueStateMessageBeOpened()) {
        field.openValueStateMessage();
      } else {
        field.closeValueStateMessage();
      }
    }
    for (const link of field.getAggregation(COPY)?.getControls() ?? []) {
      link.getDomRef()?.setAttribute('tabindex', '-1');
    }
    this.lastText = field.getValueStateText();
  }

  private readonly closeSoon = (): void => this.timers.start(this.close);
}

export default FieldValueState;

function elementOf(link: ValueStateLink): HTMLElement | null {
  return 'getDomRef' in link ? link.getDomRef() : link;
}
