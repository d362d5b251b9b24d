/** Completes what the user types into an input from its suggestions, and remembers what was typed. */
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import Keys from '../../ui/events/KeyCodeTable.ts';
import type { Input } from '../Input.ts';
import coreItems from '../inputUtils/coreItems.ts';
import typeAhead from '../inputUtils/typeAhead.ts';
import type { Suggestion } from './SuggestionContent.ts';

export class InputTypeAhead {
  /** Without the completion. */
  typed = '';
  /** The text of the proposed suggestion. */
  proposal: string | undefined;
  /** The last key allows a completion. */
  isOn = false;

  private readonly input: Input;
  private isDeleting = false;
  /** The last search has found nothing, perhaps since the suggestions were yet to come. */
  private hasMissed = false;

  constructor(input: Input) {
    this.input = input;
  }

  noteKey({ which }: ControlEvent): void {
    this.isDeleting = which === Keys.BACKSPACE || which === Keys.DELETE;
    this.isOn = this.input.getAutocomplete() && !this.isDeleting;
  }

  reset(): void {
    this.typed = '';
    this.proposal = undefined;
    this.isOn = false;
    this.hasMissed = false;
  }

  run(): void {
    const { input } = this;
    const field = input._getTypingField();
    const { selectionStart, selectionEnd } = field.getFocusInfo();
    this.typed = selectionStart < selectionEnd ? field._getTextBeforeCaret() : field.getDOMValue();
    if (!input.getShowSuggestion() || this.isProposalShown()) {
      return;
    }

    const isCompleting = this.isOn && field._hasFocus();
    // who deletes, pastes or dictates gets no completion, but may have arrived at a suggestion
    const mayHaveArrived = this.isDeleting || input.getAutocomplete();
    let first: Suggestion | undefined;
    if (isCompleting || (mayHaveArrived && this.find(this.typed))) {
      const content = input._content;
      [first] = typeAhead(this.typed, field, content.getSuggestions(), (suggestion) =>
        this.keepTyped(content.textOf(suggestion)),
      );
    }
    this.proposal = first && input._content.textOf(first);
    this.hasMissed = !first && (isCompleting || mayHaveArrived);
  }

  /** The suggestions may have changed since the last key. */
  catchUp(): void {
    const isGone = this.isProposalShown() && !this.getProposed();
    if (isGone) {
      this.proposal = undefined;
      this.input._getTypingField().updateDomValue(this.typed).selectText(this.typed.length);
    }
    if (this.hasMissed || isGone) {
      this.run();
    }
  }

  /** The suggestion whose text the field shows as its proposal. */
  getProposed(): Suggestion | undefined {
    return this.isProposalShown() ? this.find(this.proposal!) : undefined;
  }

  find(text: string): Suggestion | undefined {
    const content = this.input._content;
    const matches = content
      .getSuggestions()
      .filter((one) => coreItems.isTypedAs(content.textOf(one), text));
    return matches.find((one) => content.textOf(one) === text) ?? matches[0];
  }

  /** What the suggestions are filtered by. */
  getSearchText(): string {
    return this.isOn && this.typed ? this.typed : this.input._getTypingField().getDOMValue();
  }

  /** The letters stay in the case in which they were typed, since the user may mean something else. */
  private keepTyped(text: string): string {
    const { typed } = this;
    return coreItems.startsWith(text, typed) ? typed + text.slice(typed.length) : text;
  }

  private isProposalShown(): boolean {
    return coreItems.isTypedAs(this.proposal, this.input._getTypingField().getDOMValue());
  }
}

export default InputTypeAhead;
