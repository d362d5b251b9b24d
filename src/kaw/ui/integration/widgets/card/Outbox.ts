import attempt from '../../../../base/util/attempt.ts';
import type { FormKey } from '../../cards/content/UnsentForms.ts';

/**
 * The forms that a card, or one that it has opened, is sending. They need the card with its manifest,
 * perhaps for a token first, until the server has answered. So whoever gives the card another manifest, or
 * ends what it asks through, does that `whenEmpty`. The card itself can be destroyed at any time.
 */
export class Outbox {
  /** How many forms of all cards have been held back or refused. */
  static refusals = 0;

  /** Whether the card's latest form was held back or refused. */
  hasFailed = false;
  /** Forms that were held back or refused while the card had no content that could tell of them. */
  untold: FormKey[] = [];
  /** Whether the server has taken a form, and the content has had no data since. */
  hasUnseenSave = false;
  /** Nobody sees the card any more, which stays only until this is empty. */
  isLeft = false;
  /**
   * Called when a form of the card is to go out. The answer is called when the server has taken that, and the card
   * may have ended by then.
   */
  onSubmit: (() => (() => void) | undefined) | undefined;
  /** Called when the server has taken a form of the card, or of one that it has opened. */
  onSaved: (() => void) | undefined;
  private count = 0;
  private waiting: (() => void)[] = [];

  get isEmpty(): boolean {
    return this.count === 0;
  }

  /** The promise ends with the server's answer, and never fails. */
  async add(sending: Promise<void>): Promise<void> {
    this.count++;
    await sending;
    this.count--;
    if (this.isEmpty) {
      for (const step of this.waiting.splice(0)) {
        attempt(
          step,
          'What has waited for a submitted form failed',
          'kaw.ui.integration.widgets.Card',
        );
      }
    }
  }

  /** Runs the step at once where nothing is on its way. */
  whenEmpty(step: () => void): void {
    if (this.isEmpty) {
      step();
    } else {
      this.waiting.push(step);
    }
  }
}

export default Outbox;
