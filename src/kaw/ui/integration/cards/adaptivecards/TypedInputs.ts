/** What the user has typed into a payload and opened of it, so that it outlasts another drawing for the same record. */
import type { Action, ActionButtonState, AdaptiveCard, Input } from 'adaptivecards';
import AdaptiveCards from '../../thirdparty/adaptivecards.ts';
import { ZT5InputNumber } from './elements/ZT5InputNumber.ts';

const EXPANDED: ActionButtonState.Expanded = 1;

export class TypedInputs {
  /** By the ids of the inputs. */
  private readonly values = new Map<string, unknown>();
  /** Of the elements that the user has shown or hidden, by their ids. */
  private readonly visibilities = new Map<string, boolean>();
  /** Drawn last. */
  private card: AdaptiveCard | undefined;
  /** The server has taken what the card shows, so the next data is to be shown as it is. */
  isSaved = false;

  /** To be called before the card is drawn: it begins as the user has left the last one, and what follows is noted. */
  fill(card: AdaptiveCard): void {
    for (const [id, isVisible] of this.visibilities) {
      Object.assign(card.getElementById(id) ?? {}, { isVisible });
    }
    card.onElementVisibilityChanged = ({ id, isVisible }) =>
      id && this.visibilities.set(id, isVisible);
    for (const input of card.getAllInputs()) {
      const { id = '', isDirty } = input;
      if (this.values.has(id)) {
        Object.assign(input, {
          defaultValue: this.values.get(id),
          // the renderer would take it for the value of the record, and may allow no "Submit"
          isDirty: () => this.values.has(id) || isDirty.call(input),
        });
      }
    }
    card.onInputValueChanged = (input) => {
      if (input.id) {
        // who has typed "1." so far is about to type 1.5, and no 15
        const isNumber = input instanceof ZT5InputNumber;
        this.values.set(input.id, isNumber ? input.text : input.value);
      }
    };
    this.card = card;
    this.isSaved = false;
  }

  isEmpty(): boolean {
    return !this.values.size;
  }

  /** Another record comes into view. */
  release(): void {
    this.card = undefined;
  }

  /**
   * The record is on its way to the server; the answer is to be called once that has it. From then on, new
   * data replaces what the record holds. It has no empty inputs, and none of a card that opens elsewhere.
   */
  submit(record: object): () => void {
    const submitted = [...this.values].filter(([id, value]) => !value || Object.hasOwn(record, id));
    return () => {
      const saved = submitted.filter(([id, value]) => this.values.get(id) === value);
      for (const [id] of saved) {
        this.values.delete(id);
      }
      for (const input of this.card?.getAllInputs() ?? []) {
        if (saved.some(([id]) => id === input.id)) {
          input.resetDirtyState();
        }
      }
      this.card?.updateActionsEnabledState();
      this.isSaved = true;
    };
  }

  /** The card is about to give way to another. The answer opens there what is open here, and gives back the focus. */
  interrupt(card: AdaptiveCard): (next: AdaptiveCard) => void {
    const isOpen = card.getAllActions().map(isExpanded);
    const { activeElement } = document;
    const focused = card
      .getAllInputs()
      .find((input) => input.renderedElement?.contains(activeElement));
    const place = elementsOf(focused).indexOf(activeElement as HTMLElement);
    const { selectionStart, selectionEnd } = textField() ?? {};

    return (next) => {
      for (const [index, action] of next.getAllActions().entries()) {
        if (isOpen[index] && !isExpanded(action)) {
          action.execute();
        }
      }
      const input = focused && next.getAllInputs().find(({ id }) => id === focused.id);
      // who reads on further down is not to be taken back to the field
      elementsOf(input)[place]?.focus({ preventScroll: true });
      // fields for numbers and dates have no caret that could be read
      if (input && typeof selectionStart === 'number') {
        textField()?.setSelectionRange(selectionStart, selectionEnd ?? null);
      }
    };
  }
}

export default TypedInputs;

function isExpanded(action: Action): boolean {
  return action instanceof AdaptiveCards.ShowCardAction && action.state === EXPANDED;
}

function elementsOf(input: Input | undefined): HTMLElement[] {
  return [...(input?.renderedElement?.querySelectorAll<HTMLElement>('*') ?? [])];
}

/** The control in the element that has the focus, if it can hold text. */
function textField(): HTMLInputElement | HTMLTextAreaElement | undefined {
  const control = document.activeElement?.shadowRoot?.activeElement;
  return control && 'setSelectionRange' in control ? (control as HTMLInputElement) : undefined;
}
