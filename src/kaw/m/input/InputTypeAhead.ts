/** Completes what the user types into an input from its suggestions, and remembers what was typed. */
import type { Input } from '../Input.ts';
import type { InputBase } from '../InputBase.ts';
import coreItems from '../inputUtils/coreItems.ts';
import typeAhead from '../inputUtils/typeAhead.ts';
import type { Suggestion } from './SuggestionContent.ts';

export class InputTypeAhead {
  /** Without the completion. */
  typed = '';
  /** The text of the proposed suggestion. */
  proposal: string | undefined;
  /** The last key allows a completion: who deletes, pastes or dictates gets none. */
  isOn = false;

  private readonly input: Input;
  /** The last search has found nothing, perhaps since the suggestions were yet to come. */
  private hasMissed = false;

  constructor(input: Input) {
    this.input = input;
  }

  noteKey(): void {
    this.isOn = this.input.getAutocomplete();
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
    this.typed = field.getDOMValue();
    this.isOn &&= !field._isDeleting;
    if (!input.getShowSuggestion() || this.isProposalShown()) {
      return;
    }

    // the next key is to replace what the user has selected
    const mayComplete = this.isOn && field._hasFocus() && selectionStart === selectionEnd;
    const isCompleting = mayComplete && !input._popup.isNarrower(this.typed);
    // without a completion, the text may be that of a suggestion all the same
    const mayHaveArrived = field._isDeleting || input.getAutocomplete();
    const arrived = mayHaveArrived ? this.find(this.typed) : undefined;
    const first = isCompleting ? this.complete(field) : arrived;
    this.proposal = first && input._content.textOf(first);
    this.hasMissed = !first && (isCompleting || mayHaveArrived);
  }

  /** The suggestions may have changed since the last key. */
  catchUp(): void {
    const isRefuted = (this.isProposalShown() && !this.getProposed()) || this.hasTypedWhole();
    if (isRefuted) {
      this.proposal = undefined;
      this.input._getTypingField().updateDomValue(this.typed).selectText(this.typed.length);
    }
    if (this.hasMissed || isRefuted) {
      this.run();
    }
  }

  /** The suggestion whose text the field shows as its proposal. */
  getProposed(): Suggestion | undefined {
    return this.isProposalShown() ? this.find(this.proposal!) : undefined;
  }

  /** The field shows more than the user has typed, which may look like its former value. */
  isCompleted(): boolean {
    return (
      !!this.typed && this.isProposalShown() && !coreItems.isTypedAs(this.proposal, this.typed)
    );
  }

  /** Of two people with the same name, the one that is selected stays so. */
  find(text: string): Suggestion | undefined {
    const { input } = this;
    const content = input._content;
    const matches = content
      .getSuggestions()
      .filter((one) => coreItems.isTypedAs(content.textOf(one), text));
    const exact = matches.filter((one) => content.textOf(one) === text);
    const found = exact.length ? exact : matches;
    const { _selection: selection } = input;
    return (
      found.find((one) => selection.isSelected(one)) ??
      found.find((one) => selection.wasSelected(one)) ??
      found[0]
    );
  }

  private complete(field: InputBase): Suggestion | undefined {
    const content = this.input._content;
    if (content.isTabular()) {
      // the popup has hidden what didn't match the former text
      content.sift(this.typed);
    }
    const textOf = (suggestion: Suggestion) => this.keepTyped(content.textOf(suggestion));
    return typeAhead(this.typed, field, content.getSuggestions(), textOf)[0];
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

  /** "100" has come, and was completed to "1000" while that was all there was. */
  private hasTypedWhole(): boolean {
    return this.isCompleted() && !this.input._popup.reached && !!this.find(this.typed);
  }

  private isProposalShown(): boolean {
    return coreItems.isTypedAs(this.proposal, this.input._getTypingField().getDOMValue());
  }
}

export default InputTypeAhead;
