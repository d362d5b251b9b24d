/**
 * The forms of a content that were refused or held back, and what its message strip says of them. Each belongs to its
 * record, and stays one of these until it is sent again, whatever is sent for other records meanwhile.
 */
import deepEqual from '../../../../base/util/deepEqual.ts';
import cardText from '../../util/cardText.ts';
import type { Card } from '../../widgets/Card.ts';
import type { BaseContent } from '../BaseContent.ts';

/** What a form is known by: its record, and its name where that has several. */
export type FormKey = readonly [record: unknown, name?: string];

const OF_RECORD = 'CARD_SUBMIT_FAILED';
const OF_OTHERS = 'CARD_SUBMIT_FAILED_EARLIER';

export class UnsentForms {
  private readonly content: BaseContent;
  private forms: FormKey[] = [];
  /** Those of the record in view, when that was last looked at. */
  private shown: FormKey[] = [];

  constructor(content: BaseContent) {
    this.content = content;
  }

  /** Without a form, what was pressed was meant for the record that is about to come. */
  add(form: FormKey | undefined): void {
    this.remove(form);
    this.forms.push(...(form ? [form] : []));
    this.shown = this.findShown();
    this.tell(!form || this.shown.length > 0 ? OF_RECORD : OF_OTHERS);
  }

  /** The form goes out, or has nothing left to send. The card may have another message by now. */
  forget(form: FormKey | undefined): void {
    this.remove(form);
    this.shown = this.findShown();
    if (this.isTold(OF_RECORD) && this.forms.length > 0) {
      this.tell(OF_OTHERS);
    } else if (this.isTold(OF_RECORD, OF_OTHERS) && this.forms.length === 0) {
      this.content.getCardInstance().hideMessage();
    }
  }

  /** Another record may have come into view. */
  follow(): void {
    const former = this.shown;
    this.shown = this.findShown();
    if (this.shown.length > 0 && !deepEqual(this.shown, former)) {
      this.tell(OF_RECORD);
    } else if (this.shown.length < former.length && this.isTold(OF_RECORD)) {
      this.tell(OF_OTHERS);
    }
  }

  /** What was typed into the content goes on in that card. */
  handTo(card: Card): void {
    for (const form of this.forms) {
      card.getBaseContent()?._unsentForms.add(form);
    }
  }

  private remove(form: FormKey | undefined): void {
    this.forms = this.forms.filter((other) => !deepEqual(other, form));
  }

  private findShown(): FormKey[] {
    const [record] = this.forms.length > 0 ? this.content.describeForm() : [];
    return this.forms.filter((form) => deepEqual(form[0], record));
  }

  private isTold(...keys: string[]): boolean {
    const text = this.content.getMessage()?.text;
    return keys.some((key) => cardText(key) === text);
  }

  private tell(key: string): void {
    this.content.getCardInstance().showMessage(cardText(key), 'Error');
  }
}

export default UnsentForms;
