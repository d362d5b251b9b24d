/** When an input asks for suggestions, shows them and takes them away, and what the user does with them. */
import { Timers } from '../../base/util/Timers.ts';
import { InvisibleMessage } from '../../ui/core/InvisibleMessage.ts';
import type { Input } from '../Input.ts';
import calculateSelectionStart from '../inputUtils/calculateSelectionStart.ts';
import coreItems from '../inputUtils/coreItems.ts';
import onNavigationKeys from '../inputUtils/onNavigationKeys.ts';
import type { ListItemBase } from '../ListItemBase.ts';
import type { SuggestionsPopover } from '../SuggestionsPopover.ts';
import deviceKind from '../shared/deviceKind.ts';
import getText from '../shared/getText.ts';
import connectDialog from './connectDialog.ts';
import type { Suggestion, SuggestionFilter } from './SuggestionContent.ts';

/** Milliseconds without a key after which suggestions are asked for. */
const PAUSE = 300;

/** Milliseconds after which suggestions that have not changed count as the answer to a search. */
const ANSWER_TIME = 1000;

const HIT_TEXTS = ['INPUT_SUGGESTIONS_NO_HIT', 'INPUT_SUGGESTIONS_ONE_HIT'];

export class SuggestionPopup {
  /** There is none until there has been something to show. */
  popover: SuggestionsPopover | undefined;
  /** The same text is not asked for twice in a row. */
  lastAsked: string | undefined;
  /** As `lastAsked`, but for good. */
  private search = '';
  /** What the suggestions that are there were asked for. */
  private answeredSearch = '';
  /** The listener of "suggest" has bound the suggestions, which will report themselves. */
  isBoundAnew = false;
  /** The suggestion to which the keys have led, as it was then. It is chosen when the popup closes. */
  reached: { suggestion: Suggestion; text: string; key: string; shown: string } | null = null;

  private readonly input: Input;
  private readonly timers = new Timers();
  /** The user waits for suggestions: a change of them opens the popup. */
  private isWanted = false;

  constructor(input: Input) {
    this.input = input;
  }

  destroy(): void {
    this.timers.stopAll();
  }

  isOpen(): boolean {
    return !!this.popover?.isOpen();
  }

  /** The text has changed. */
  trigger(text: string): void {
    const { input } = this;
    this.cancelPending();
    this.isWanted = true;
    if (text.length >= input.getStartSuggestion() && input.getEditable()) {
      this.timers.restart('suggest', () => this.ask(text), PAUSE);
    } else {
      this.lastAsked = undefined;
      this.hide();
    }
  }

  cancelPending(): void {
    this.timers.stop('suggest');
  }

  /** The suggestions have changed. */
  onChange(): void {
    this.answeredSearch = this.search;
    this.refreshSoon();
  }

  /** The suggestions are those for a longer text: others that begin with this one are yet to come. */
  isNarrower(text: string): boolean {
    const { answeredSearch, input } = this;
    const isLonger =
      answeredSearch.length > text.length && coreItems.startsWith(answeredSearch, text);
    return isLonger && input.hasListeners('suggest');
  }

  private refreshSoon(): void {
    if (this.isWanted || this.isOpen()) {
      this.timers.restart('refresh', () => this.refresh());
    }
  }

  /** Whatever has been typed, and however short it is. */
  showItems(filter: SuggestionFilter): void {
    const { input } = this;
    input._typeAhead.typed = input.getDOMValue();
    this.show(input.getDOMValue(), filter);
    if (deviceKind.isPhone()) {
      this.getPopover().open();
    }
  }

  openDialog(): void {
    this.getPopover().open();
    this.trigger(this.input.getValue());
  }

  /** A choice of the user's. */
  choose(suggestion: Suggestion): void {
    this.reached = null;
    this.input._selection.select(suggestion, true);
  }

  /** Chooses what the keys have reached, else what is proposed. Answers whether there was either. */
  accept(): boolean {
    const suggestion = this.findReached() ?? this.findMeant();
    this.reached = null;
    if (!suggestion) {
      return false;
    }
    if (this.input._selection.isChosen(suggestion)) {
      this.input._revert();
      this.finish();
    } else {
      this.choose(suggestion);
    }
    return true;
  }

  /** Others may have come since, some of them in the places of the former ones. */
  private findReached(): Suggestion | undefined {
    const { _content: content, _selection: selection } = this.input;
    const { reached } = this;
    if (!reached || this.input.getDOMValue() !== reached.shown) {
      // the model may have brought another text since
      return undefined;
    }
    const { suggestion, text, key } = reached;
    const found = content
      .getSuggestions()
      .filter((one) => content.textOf(one) === text && selection.keyOf(one) === key);
    return found.includes(suggestion) ? suggestion : found.length === 1 ? found[0] : undefined;
  }

  private findMeant(): Suggestion | undefined {
    const { _selection: selection, _typeAhead: typeAhead } = this.input;
    this.input._catchUp();
    if (selection.isShown()) {
      // a completion may have led back to it
      this.input._followTyping();
      return undefined;
    }
    // an input method gets no proposals
    const findWritten = () => selection.findFormatted() ?? selection.findBegun();
    return typeAhead.getProposed() ?? (this.input._isEdited() ? findWritten() : undefined);
  }

  /** Back to what the user has typed, which may be the whole text of a suggestion. */
  revert(): void {
    const { _typeAhead: typeAhead } = this.input;
    const { typed } = typeAhead;
    this.finish();
    this.input.updateDomValue(typed).selectText(typed.length);
    typeAhead.run();
  }

  /** The button under a table. */
  showAll(): void {
    const { input } = this;
    const { typed } = input._typeAhead;
    this.reached = null;
    input.updateDomValue(typed || null);
    input._fireValueHelpRequest(true, false);
    this.finish();
  }

  /** Closes at once and chooses nothing. Nothing opens again before the next key. */
  finish(): void {
    const isAsking = this.timers.isPending('suggest');
    this.reached = null;
    this.input._typeAhead.reset();
    this.timers.stopAll();
    this.isWanted = false;
    this.lastAsked = undefined;
    this.popover?.close();
    // a text that waits for its item would wait for ever
    const { _selection: selection } = this.input;
    if (isAsking && selection.awaitsItem()) {
      const text = this.input.getValue();
      // Escape takes the text back only now
      this.timers.restart('suggest', () => selection.awaitsItem() && this.ask(text), PAUSE);
    }
  }

  private ask(text: string): void {
    if (text !== this.lastAsked) {
      this.isBoundAnew = false;
      this.lastAsked = text;
      this.search = coreItems.queryOf(text);
      this.input.fireSuggest({ suggestValue: this.search });
      this.input._content.retry();
      if (!this.isBoundAnew) {
        this.refreshSoon();
      }
      this.awaitAnswer(text);
    }
  }

  private awaitAnswer(text: string): void {
    this.timers.restart('answer', () => this.takeForAnswer(text), ANSWER_TIME);
  }

  /** Equal entries are no change of the suggestions, so that these may be the answer. */
  private takeForAnswer(text: string): void {
    if (!this.isNarrower(text) || this.reached) {
      return;
    }
    if (this.input._content.isReading()) {
      this.awaitAnswer(text);
    } else {
      this.onChange();
    }
  }

  private refresh(): void {
    const { input } = this;
    const isInUse = deviceKind.isPhone() ? this.isOpen() : input._hasFocus();
    if (!input.getShowSuggestion() || !isInUse) {
      return;
    }
    input._typeAhead.catchUp();
    const text = input._typeAhead.getSearchText();
    if (text.length < input.getStartSuggestion()) {
      this.hide();
    } else {
      this.show(text);
    }
  }

  private show(text: string, filter?: SuggestionFilter): void {
    const { input } = this;
    const hasAny = !!this.popover || input._content.getSuggestions().length > 0;
    const count = hasAny ? input._content.fill(this.getPopover(), text, filter) : 0;
    if (!count || input.getValueHelpOnly()) {
      this.hide();
    } else if (!deviceKind.isPhone() && input.getShowSuggestion()) {
      this.timers.restart('toggle', () => this.popover?.open());
    }
    const hits = getText(HIT_TEXTS[count] ?? 'INPUT_SUGGESTIONS_MORE_HITS', count);
    this.timers.restart('announce', () => InvisibleMessage.getInstance().announce(hits, 'Polite'));
  }

  /** There is nothing to show for now. Suggestions that come later open the popup again. */
  private hide(): void {
    const { input, popover } = this;
    this.reached = null;
    if (popover && deviceKind.isPhone()) {
      input._content.empty(popover);
    } else if (popover) {
      this.timers.restart('toggle', () => {
        if (popover.isOpen()) {
          input.updateDomValue(input._typeAhead.typed || null);
          popover.close();
        }
      });
    }
  }

  private getPopover(): SuggestionsPopover {
    this.popover ??= this.createPopover();
    return this.popover;
  }

  private createPopover(): SuggestionsPopover {
    const { input } = this;
    const popover = new (kaw.ui.requireSync('kaw/m/SuggestionsPopover'))(input, {
      isDialog: deviceKind.isPhone(),
      onNavigation: (row, previous) => this.onNavigation(row, previous),
    });
    input.setAggregation('_suggestionsPopup', popover.getPopover(), true);
    popover.getPopover().attachEvent('afterClose', () => this.onClosed());
    input.addDelegate(
      onNavigationKeys((event, key) => {
        if (popover.takesKeys()) {
          if (this.timers.isPending('suggest')) {
            // right behind a letter, the rows are still those for the text before it
            this.refresh();
          }
          const hasSelection = !!popover.getItemsContainer()?.getSelectedItem();
          popover.handleListNavigation(event, key, hasSelection);
        }
      }),
    );
    connectDialog(input, popover);
    return popover;
  }

  /** The field shows the text of the row, with all selected that the user has not typed. */
  private onNavigation(row: ListItemBase | undefined, previous: ListItemBase | undefined): void {
    const { input } = this;
    const { selectionStart: start, selectionEnd: end } = input.getFocusInfo();
    const prefix = input._getTextBeforeCaret() || input._typeAhead.typed;
    this.popover?.selectRow(row);
    this.reached = null;
    input._typeAhead.proposal = undefined;
    const suggestion = input._content.suggestionOf(row);
    if (!suggestion) {
      input.updateDomValue(prefix).selectText(prefix.length);
      return;
    }
    this.cancelPending();
    const text = input._content.textOf(suggestion);
    const from = calculateSelectionStart({ start, end }, text, prefix, previous?.isGroupHeader());
    input.updateDomValue(text).selectText(from || (text.startsWith(prefix) ? prefix.length : 0));
    const key = input._selection.keyOf(suggestion);
    this.reached = { suggestion, text, key, shown: input.getDOMValue() };
  }

  private onClosed(): void {
    this.lastAsked = undefined;
    if (this.reached) {
      this.accept();
    }
    if (this.input._hasFocus()) {
      this.input.openValueStateMessage();
    }
  }
}

export default SuggestionPopup;
