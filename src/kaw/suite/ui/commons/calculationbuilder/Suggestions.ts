/*
 * Keeps a popover list of matching names in step with the word being typed, and writes the chosen
 * one into the text. Each call of show remembers the word's place, refills the model behind the
 * list and opens or closes the popover. While it is open, step moves the selection, and
 * chooseSelected hands the selected key back to the input together with the remembered place. A
 * choice therefore relies on the latest show.
 */
import Localization from '../../../../base/i18n/Localization.ts';
import { List } from '../../../../m/List.ts';
import { Popover } from '../../../../m/Popover.ts';
import { StandardListItem } from '../../../../m/StandardListItem.ts';
import type { ControlEvent } from '../../../../ui/events/ControlEvent.ts';
import { JSONModel } from '../../../../ui/model/json/JSONModel.ts';
import type { CalculationBuilderInput } from '../CalculationBuilderInput.ts';
import findSuggestions from './findSuggestions.ts';

/** A word that is being typed. */
export interface WordPlace {
  word: string;
  start: number;
  span: HTMLElement;
}

interface StepOptions {
  event: ControlEvent;
  /** Towards the end of the list, else towards its start. */
  add: boolean;
  /** All the way. */
  toEnd?: boolean;
}

/** Offers names that begin with what is being typed. The focus stays in the text. */
export class Suggestions {
  readonly #input: CalculationBuilderInput;
  readonly #model = new JSONModel([]);
  readonly #list: List;
  readonly #popover: Popover;
  /**
   * The row that step reached last, or -1 when none has been since the last show. Step counts from
   * here, so a forward step from -1 lands on row 0.
   */
  #selectedIndex = -1;
  #place: WordPlace | undefined;

  constructor(input: CalculationBuilderInput) {
    this.#input = input;
    const row = new StandardListItem({ title: '{title}', description: '{grouptitle}' });
    this.#list = new List({
      mode: 'SingleSelectMaster',
      items: { path: '/', template: row.addStyleClass('kawCalculationBuilderSuggestionItem') },
      selectionChange: () => this.chooseSelected(),
    });
    this.#popover = new Popover({
      showHeader: false,
      showArrow: false,
      placement: 'VerticalPreferredBottom',
      initialFocus: input,
      ariaModal: false,
      content: this.#list.setModel(this.#model),
    });
    input.addDependent(this.#popover);
  }

  isOpen(): boolean {
    return this.#popover.isOpen();
  }

  /** Shows what fits the word. */
  show(place: WordPlace): void {
    // Noted even when nothing matches, so the place always belongs to the latest word.
    this.#place = place;
    const matches = findSuggestions(this.#input._getBuilder(), place.word);
    this.#model.setData(matches);
    this.#selectedIndex = -1;
    this.#list.removeSelections(true);
    if (matches.length === 0) {
      this.close();
    } else if (!this.isOpen()) {
      // Measured only on opening: while the user types on, the popover stays where it is and just
      // its rows change.
      this.#popover.setOffsetX(getOffset(place.span));
      this.#popover.openBy(this.#input, true);
    }
  }

  close(): void {
    this.#popover.close();
  }

  step({ event, add, toEnd = false }: StepOptions): void {
    // With the popover closed the event is left untouched, so the key keeps its usual effect in
    // the text.
    if (!this.isOpen()) {
      return;
    }
    event.preventDefault();
    event.stopPropagation();
    const rows = this.#list.getItems();
    // Single steps wrap around. With 3 rows, going forward from 2 gives 3, which becomes 0; going
    // back from 0 gives -1, which becomes 2.
    const next = this.#selectedIndex + (add ? 1 : -1);
    if (add) {
      this.#selectedIndex = toEnd || next >= rows.length ? 0 : next;
    } else {
      this.#selectedIndex = toEnd || next < 0 ? rows.length - 1 : next;
    }
    this.#list.setSelectedItem(rows[this.#selectedIndex], true);
    rows[this.#selectedIndex].getDomRef()?.scrollIntoView({ block: 'nearest' });
  }

  /** It takes the place of the word, wherever the caret has gone since. */
  chooseSelected(): void {
    const row = this.isOpen() ? this.#list.getSelectedItem() : null;
    if (row) {
      const { start, word } = this.#place!;
      const key = row.getBindingContext()!.getProperty('key');
      this.close();
      // The length is that of the remembered word: "pri" at 4 gives start 4 and length 3.
      this.#input._insertItemFromToolbar(key, { start, length: word.length });
    }
  }
}

/** From the start of the line. */
function getOffset(span: HTMLElement): number {
  const line = span.parentElement!;
  return Localization.getRTL()
    ? -(line.offsetWidth - span.offsetLeft - span.offsetWidth)
    : span.offsetLeft;
}

export default Suggestions;
