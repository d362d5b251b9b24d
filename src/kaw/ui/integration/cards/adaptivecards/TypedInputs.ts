/** What the user has typed into a payload and opened of it, so that it outlasts another drawing for the same record. */
import type {
  Action,
  ActionButtonState,
  AdaptiveCard,
  CardElement,
  Input,
  ShowCardAction,
  SubmitAction,
} from 'adaptivecards';
import AdaptiveCards from '../../thirdparty/adaptivecards.ts';
import type { FormFieldValue } from '../parts.ts';
import { ZT5InputNumber } from './elements/ZT5InputNumber.ts';

const EXPANDED: ActionButtonState.Expanded = 1;

/** By the ids of the inputs, as the payload has them. */
type Given = Map<string, unknown>;

interface Typed {
  value: unknown;
  /** What its user knew when it was typed first, or has learned from an answer of the server since. */
  seen?: Given;
}

export class TypedInputs {
  /** By the ids of the inputs. Each change makes another entry, though it can lead back to the same value. */
  private readonly values = new Map<string, Typed>();
  /** The ids of those that show in the card drawn last what was typed, also once that is saved. */
  private changed = new Set<string>();
  /** Of the card drawn last. There is none for an input without a value, which is not an empty one. */
  private given: Given = new Map();
  /** The ids of the inputs to which the server has answered since: the next drawing has what it tells. */
  private readonly answered = new Set<string>();
  /** Of the elements that the user has shown or hidden, by their ids. */
  private readonly visibilities = new Map<string, boolean>();
  /** Of `values`: what stood there when another form of the record was sent. Its user has done without it. */
  private readonly passedOver = new WeakSet<object>();
  /** Drawn last. */
  private card: AdaptiveCard | undefined;
  /** The button that has sent the card. */
  private pressed: Action | undefined;
  /** The server has taken what the card shows, so the next data is to be shown as it is. */
  isSaved = false;

  /** To be called before the card is drawn: it begins as the user has left the last one, and what follows is noted. */
  fill(card: AdaptiveCard): void {
    for (const [id, isVisible] of this.visibilities) {
      Object.assign(card.getElementById(id) ?? {}, { isVisible });
    }
    card.onElementVisibilityChanged = ({ id, isVisible }) =>
      id && this.visibilities.set(id, isVisible);
    this.given = new Map();
    this.answered.clear();
    for (const input of card.getAllInputs()) {
      const { id = '', isDirty, defaultValue } = input as Input & { defaultValue?: unknown };
      const typed = this.values.get(id);
      this.given.set(id, defaultValue);
      if (typed) {
        typed.seen ??= this.given;
        Object.assign(input, {
          defaultValue: typed.value,
          // the renderer would take it for the value of the record, and may allow no "Submit"
          isDirty: () => this.values.has(id) || isDirty.call(input),
        });
      }
    }
    this.changed = new Set(this.values.keys());
    card.onInputValueChanged = (input) => {
      if (input.id) {
        this.changed.add(input.id);
        // who has typed "1." so far is about to type 1.5, and no 15
        const isNumber = input instanceof ZT5InputNumber;
        // a choice that is taken back has no value, as one that nobody has touched
        const value = isNumber ? input.text : (input.value ?? '');
        const former = this.values.get(input.id);
        if (former?.value !== value) {
          const seen = this.answered.has(input.id) ? undefined : this.given;
          this.values.set(input.id, { value, seen: former?.seen ?? seen });
        }
      }
    };
    this.card = card;
    this.isSaved = false;
  }

  /** Whether the next data is to be drawn even if it is the same: after an answer, it is what the user knows. */
  awaitsData(): boolean {
    return this.isSaved || this.answered.size > 0;
  }

  isEmpty(): boolean {
    return !this.values.size;
  }

  /** Whether its user may count on something that the server doesn't have. */
  hasUnsent(): boolean {
    return [...this.values.values()].some((entry) => !this.passedOver.has(entry));
  }

  /** Also where that has been saved, as long as the card isn't drawn anew. */
  hasChanged(id: string): boolean {
    return this.changed.has(id);
  }

  getValues(): FormFieldValue[] {
    return Array.from(this.values, ([id, { value }]) => ({ id, value }));
  }

  /** Another record comes into view. */
  release(): void {
    this.card = undefined;
  }

  /**
   * The renderer sends nothing of an empty input. Where the user has emptied it, a server would keep what it has. And what
   * the card hides, such as the version of its record, is that of the values which the user has seen.
   */
  press(button: SubmitAction): void {
    this.pressed = button;
    const seen = this.findReplaced();
    for (const [id, input] of Object.entries(button.getReferencedInputs() ?? {})) {
      if (this.changed.has(id) && !input.isSet()) {
        Object.assign(button.data!, { [id]: '' });
      } else if (!input.isVisible && !this.values.has(id) && seen?.get(id) !== undefined) {
        Object.assign(button.data!, { [id]: String(seen.get(id)) });
      }
    }
  }

  /** Who is refused knows of others, and what was saved is no news. The card may show either already. */
  takeAnswer(): void {
    const seen = this.findReplaced() && this.given;
    for (const id of this.findSubmitted()) {
      Object.assign(this.values.get(id) ?? {}, { seen });
      if (!seen) {
        this.answered.add(id);
      }
    }
  }

  /** By its inputs. Where it has none, as for an approval, it is known by what its buttons send. */
  describeSubmitted(): string {
    const buttons = this.pressed?.parent?.getAllActions().filter(isSubmit) ?? [];
    const sent = buttons.map((button) => button.toJSON()?.data);
    return this.findSubmitted().join() || JSON.stringify(sent);
  }

  /** Whether something is sent that adds to the record, and replaces nothing there. */
  hasAddition(): boolean {
    return this.findSubmitted().some(
      (id) => this.given.get(id) === undefined && this.values.has(id),
    );
  }

  /** What the user had seen where somebody else has changed a value since, below what is typed. */
  private findReplaced(): Given | undefined {
    return this.findSubmitted()
      .map((id) => ({ id, seen: this.values.get(id)?.seen }))
      .find(({ id, seen }) => seen && seen.get(id) !== this.given.get(id))?.seen;
  }

  /** The ids of the inputs that stand with the button that was pressed last. */
  private findSubmitted(): string[] {
    const { pressed } = this;
    return pressed ? inputsWith(pressed).map(({ id = '' }) => id) : [];
  }

  /**
   * The card is on its way to the server; the answer is to be called once that has it. From then on, new data
   * replaces what was typed, but for other entries of a list.
   */
  submit(): () => void {
    const submitted = this.findSubmitted().map((id) => [id, this.values.get(id)] as const);
    const typed = [...this.values.values()];
    return () => {
      for (const entry of typed) {
        this.passedOver.add(entry);
      }
      const saved = submitted.filter(([id, typed]) => this.values.get(id) === typed);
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
    const { activeElement } = document;
    const parts = [...partsOf(card)];
    const opened = parts.filter(([, part]) => isExpanded(part)).map(([name]) => name);
    const [focused, part] =
      parts.find(([, { renderedElement }]) => renderedElement?.contains(activeElement)) ?? [];
    const place = elementsOf(part).indexOf(activeElement as HTMLElement);
    const { selectionStart, selectionEnd } = textField() ?? {};

    return (next) => {
      // a form within another one is there only once that is open
      for (const name of opened) {
        (partsOf(next).get(name) as Action | undefined)?.execute();
      }
      const element = elementsOf(partsOf(next).get(focused ?? ''))[place];
      // who reads on further down is not to be taken back to the field
      element?.focus({ preventScroll: true });
      // fields for numbers and dates have no caret that could be read
      if (element && typeof selectionStart === 'number') {
        textField()?.setSelectionRange(selectionStart, selectionEnd ?? null);
      }
    };
  }
}

export default TypedInputs;

/**
 * All inputs are sent, but those of a list's other entries have a button closer to them: what is typed there is
 * still to be used. A button for the whole list stands with all of them.
 */
function inputsWith(button: Action): Input[] {
  const aroundButton = new Set<CardElement | undefined>(partsAround(button));
  const forms = Array.from(aroundButton, (part) => part?.getAllInputs(false) ?? []);
  const form = new Set(forms.find((inputs) => inputs.length > 0));
  // the entry is looked for last: in a form of hundreds that takes seconds on a phone
  return Object.values(button.getReferencedInputs() ?? {}).filter(
    (input) => form.has(input) || aroundButton.has(entryOf(input)),
  );
}

function entryOf(input: Input): CardElement | undefined {
  return partsAround(input).find((part) => part.getAllActions().some(leadsToSubmit));
}

function isSubmit(action: Action): boolean {
  return action instanceof AdaptiveCards.SubmitAction;
}

/** Whether it sends the card, or opens a form that does. */
function leadsToSubmit(action: Action): boolean {
  const isOpener = action instanceof AdaptiveCards.ShowCardAction;
  return isSubmit(action) || (isOpener && action.card.getAllActions().some(leadsToSubmit));
}

/** From the innermost on. */
function partsAround({ parent }: Action | CardElement): CardElement[] {
  return parent ? [parent, ...partsAround(parent)] : [];
}

/**
 * What the user can reach, by names that hold while the entries of a list come and go: of an input its id, and
 * of a button what it does, so that nobody who types into the form behind it sends that for another entry.
 */
function partsOf(card: AdaptiveCard, form = ''): Map<string, Input | Action> {
  const parts = new Map<string, Input | Action>();
  const counts = new Map<string, number>();
  for (const input of card.getAllInputs(false)) {
    parts.set(`${form}${input.id}`, input);
  }
  // the renderer gives those that stand in the body of the card twice
  for (const action of new Set(card.getAllActions())) {
    const purpose = `${form}${JSON.stringify(purposeOf(action))}`;
    const count = counts.get(purpose) ?? 0;
    const name = `${purpose}${count}`;
    counts.set(purpose, count + 1);
    parts.set(name, action);
    if (isExpanded(action)) {
      for (const [inner, part] of partsOf(action.card, name)) {
        parts.set(inner, part);
      }
    }
  }
  return parts;
}

function purposeOf(action: Action): unknown {
  if (!(action instanceof AdaptiveCards.ShowCardAction)) {
    return action.toJSON();
  }
  const { title, card } = action;
  return [title, card.getAllInputs().map(({ id }) => id), card.getAllActions().map(purposeOf)];
}

function isExpanded(part: Input | Action): part is ShowCardAction {
  return part instanceof AdaptiveCards.ShowCardAction && part.state === EXPANDED;
}

function elementsOf(part: Input | Action | undefined): HTMLElement[] {
  const element = part?.renderedElement;
  return element ? [element, ...element.querySelectorAll<HTMLElement>('*')] : [];
}

/** The control in the element that has the focus, if it can hold text. */
function textField(): HTMLInputElement | HTMLTextAreaElement | undefined {
  const control = document.activeElement?.shadowRoot?.activeElement;
  return control && 'setSelectionRange' in control ? (control as HTMLInputElement) : undefined;
}
