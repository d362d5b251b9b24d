/**
 * The forms of a content that were refused or held back, and what its message strip says of them. Each belongs to its
 * record, and stays one of these until it is sent again, whatever is sent for other records meanwhile.
 */
import deepEqual from '../../../../base/util/deepEqual.ts';
import cardText from '../../util/cardText.ts';
import recordIds from '../../util/form/recordIds.ts';
import type { Card } from '../../widgets/Card.ts';
import type { BaseContent } from '../BaseContent.ts';

/** What a form is known by. */
export interface FormKey {
  /** Of its record. Without one, as where its data has yet to come or has failed to, the next two tell which it is. */
  id?: unknown;
  /** What is picked in these. */
  filters: unknown[];
  /**
   * Of a child card: its manifest's URL, and the `id` among its parameters or else all of them. Its user can have heard of
   * as many refusals.
   */
  opening?: { manifest?: string; record: unknown; refusals: number };
  /** Where a record has several forms. Without one it stands for all of them, until any is sent. */
  name?: string;
  /** Nothing was typed into it. So only who still sees its record is told that the press was of no use. */
  isUntouched?: boolean;
  /** It adds to its record, as an order to a table, and changes nothing that this has. */
  isAddition?: boolean;
  /** The next entry was typed over it and sent. So its form doesn't lead back to it, and has others to send. */
  isReplaced?: boolean;
  /** Its number among the refusals of all cards. */
  refusal?: number;
}

const OF_RECORD = 'CARD_SUBMIT_FAILED';
const OF_OTHERS = 'CARD_SUBMIT_FAILED_EARLIER';

/** In milliseconds. Who leaves sooner hasn't read the message. */
const READING_TIME = 1500;

export class UnsentForms {
  private readonly content: BaseContent;
  private forms: FormKey[] = [];
  /** Those of the record in view, when that was last looked at. */
  private shown: FormKey[] = [];
  /** The card has stayed open for them, and its message says so. */
  private isHolding = false;
  private lastAdded = Number.NEGATIVE_INFINITY;

  constructor(content: BaseContent) {
    this.content = content;
  }

  /** All but that one, as far as its user has heard of the refusals. */
  static without(forms: FormKey[], form: FormKey, heard = Number.POSITIVE_INFINITY): FormKey[] {
    return forms.filter((other) => !isOfSameForm(other, form) || (other.refusal ?? 0) > heard);
  }

  /** By what was typed next and sent. A record is to have the latest text, but new entries are all wanted. */
  static isReplaced(form: FormKey, next: FormKey): boolean {
    return (form.id === undefined || !!form.isAddition) && isOfSameForm(form, next);
  }

  add(form: FormKey): void {
    this.lastAdded = Date.now();
    // a press before the record is back takes nothing from what was refused there
    if (!form.isUntouched || !this.forms.some((other) => isOfSameForm(other, form))) {
      this.remove(form);
      this.forms.push(form);
    }
    this.look();
    if (this.forms.length > 0) {
      this.tell(this.shown.length > 0 ? OF_RECORD : OF_OTHERS);
    }
  }

  /** The form goes out, or has nothing left to send. The card may have another message by now. */
  forget(form: FormKey, heard?: number): void {
    this.forms = UnsentForms.without(this.forms, form, heard);
    this.look();
    this.tellOfOthers();
  }

  /** Another record may have come into view. */
  follow(): void {
    const former = this.shown;
    this.look();
    if (this.shown.length > 0 && !deepEqual(this.shown, former)) {
      this.tell(OF_RECORD);
    } else if (this.shown.length < former.length) {
      this.tellOfOthers();
    }
  }

  /**
   * Whether the card is to stay open for them. Its user is told why, and lets go of them by closing that message: their
   * record may be gone for good.
   */
  hold(): boolean {
    const isHeld = this.forms.length > 0;
    if (isHeld) {
      // behind what an extension says of the form that has just been saved
      setTimeout(() => this.tellOfHold());
    }
    return isHeld;
  }

  /** The user closes the message in view. */
  onMessageClosed(): void {
    if (this.isHolding && this.isTold(OF_RECORD, OF_OTHERS)) {
      this.forms = [];
      this.shown = [];
    } else if (this.isTold(OF_OTHERS)) {
      this.forms = this.forms.filter((form) => !form.isReplaced);
    }
  }

  /** What was typed into the content goes on in that card. */
  handTo(card: Card): void {
    for (const form of this.forms) {
      card.getBaseContent()?._unsentForms.add(form);
    }
  }

  /** The content goes with its card, from which that one was opened. */
  leaveTo(opener: Card): void {
    if (Date.now() - this.lastAdded < READING_TIME) {
      this.handTo(opener);
    }
  }

  private remove(form: FormKey): void {
    this.forms = UnsentForms.without(this.forms, form);
  }

  private look(): void {
    this.shown = this.forms.filter((form) => isOfSameRecord(form, this.content.describeForm()));
    this.forms = this.forms.filter((form) => !form.isUntouched || this.shown.includes(form));
  }

  /** What was told of the record in view holds no more. */
  private tellOfOthers(): void {
    if (this.isTold(OF_RECORD) && this.forms.length > 0) {
      this.tell(OF_OTHERS);
    } else if (this.isTold(OF_RECORD, OF_OTHERS) && this.forms.length === 0) {
      this.content.getCardInstance().hideMessage();
    }
  }

  private tellOfHold(): void {
    if (this.forms.length > 0 && !this.content.isDestroyed()) {
      this.tell(this.shown.length > 0 ? OF_RECORD : OF_OTHERS);
      this.isHolding = true;
    }
  }

  private isTold(...keys: string[]): boolean {
    const text = this.content.getMessage()?.text;
    return keys.some((key) => cardText(key) === text);
  }

  private tell(key: string): void {
    this.isHolding = false;
    this.content.getCardInstance().showMessage(cardText(key), 'Error');
  }
}

export default UnsentForms;

function isOfSameForm(unsent: FormKey, form: FormKey): boolean {
  const isOfSameCard = unsent.opening?.manifest === form.opening?.manifest;
  const hasSameName = unsent.name === undefined || unsent.name === form.name;
  return hasSameName && isOfSameCard && isOfSameRecord(unsent, form);
}

function isOfSameRecord(one: FormKey, other: FormKey): boolean {
  if (one.isReplaced !== other.isReplaced) {
    return false;
  }
  return one.id === undefined || other.id === undefined
    ? deepEqual(one.filters, other.filters) && deepEqual(one.opening?.record, other.opening?.record)
    : recordIds.areSame(one.id, other.id);
}
