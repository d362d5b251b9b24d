/*
 * Turns an input into a search field whose value follows the typing. Typed, reverted and cleared
 * text passes through `_showTyped`, which stores it, refreshes the suggestions and fires
 * "liveChange". Enter and both icons end in `_search`, which closes the suggestions, stores the
 * text and then tells the listeners. The suggestions are created by the first `suggest` on a
 * rendered field, so the other methods have to cope with there being none.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import followLanguage from '../ui/core/followLanguage.ts';
import type { Icon } from '../ui/core/Icon.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import { InputBase } from './InputBase.ts';
import coreItems from './inputUtils/coreItems.ts';
import keepFocus from './inputUtils/keepFocus.ts';
import type { OverflowToolbarConfig } from './overflowToolbar/configs.ts';
import SearchFieldRenderer from './SearchFieldRenderer.ts';
import type { SuggestionItem } from './SuggestionItem.ts';
import type { SearchSuggestions } from './searchField/SearchSuggestions.ts';
import getText from './shared/getText.ts';

/** A field for the text to search for, with icons that clear it and start the search. */
export class SearchField extends InputBase {
  static {
    declareClass(this, 'kaw.m.SearchField', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.m.IOverflowToolbarContent', 'kaw.m.IToolbarInteractiveControl'],
        aggregations: {
          /** Shown by `suggest`. */
          suggestionItems: {
            type: 'kaw.m.SuggestionItem',
            multiple: true,
            singularName: 'suggestionItem',
            bindable: true,
          },
        },
        events: {
          /** The user asks for the search, also with the same text again. It follows "change". */
          search: {
            parameters: {
              query: { type: 'string' },
              suggestionItem: { type: 'kaw.m.SuggestionItem' },
              clearButtonPressed: { type: 'boolean' },
            },
          },
        },
      },
      renderer: SearchFieldRenderer,
    });
  }

  constructor(...args: Arguments<SearchField>) {
    super(...args);
  }

  declare _clearIcon: Icon;
  declare _suggestions: SearchSuggestions | undefined;

  override init(): void {
    super.init();
    this._clearIcon = this.addEndIcon({
      id: this.getId('reset'),
      src: 'kaw-icon://decline',
      noTabStop: true,
      press: () => this._clear(),
    });
    keepFocus(this._clearIcon);
    const searchIcon = this.addEndIcon({
      id: this.getId('search'),
      src: 'kaw-icon://search',
      noTabStop: true,
      // Takes the text from the DOM, as `oninput` stores nothing for an event marked as invalid
      // and the property may then lag behind.
      press: () => this._search(this.getDOMValue()),
    });
    followLanguage(this._clearIcon, (icon) =>
      icon.setTooltip(getText('SEARCHFIELD_RESET_BUTTON_TOOLTIP')),
    );
    followLanguage(searchIcon, (icon) =>
      icon.setTooltip(getText('SEARCHFIELD_SEARCH_BUTTON_TOOLTIP')),
    );
  }

  /** Shows the suggestions whenever there are some, until the user searches or leaves; with false, hides them. */
  suggest(areShown = true): this {
    // Before the first rendering even `suggest(true)` takes the other branch, so it creates
    // nothing.
    if (areShown && this.getDomRef()) {
      // The class is loaded at the first need; the import above is a type and brings in no code.
      this._suggestions ??= new (kaw.ui.requireSync('kaw/m/searchField/SearchSuggestions'))(this);
      this._suggestions.show();
    } else {
      this._suggestions?.close();
    }
    return this;
  }

  override setValue(value: string | null | undefined): this {
    // A value set by the program has to show or hide the clear icon just as typing does.
    super.setValue(value)._updateClearIcon();
    return this;
  }

  override oninput(event: ControlEvent): void {
    super.oninput(event);
    if (!event.isMarked('invalid')) {
      this._showTyped(this.getDOMValue());
    }
  }

  override onValueRevertedByEscape(value: string): void {
    this._showTyped(value);
  }

  override onkawenter(event: ControlEvent): void {
    // While a character is still being composed, Enter belongs to the composition and must not
    // start a search.
    if (!this.isComposingCharacter()) {
      event.setMarked();
      const item = this._suggestions?.getSelected();
      // A selected suggestion wins over the typed text: with "ab" typed and "abacus" selected, the
      // query is "abacus" and the event names the item.
      this._search(item?.getSuggestionText() ?? this.getDOMValue(), item);
    }
  }

  override onkawescape(event: ControlEvent): void {
    // With the suggestions open, Escape closes them and leaves the text alone; pressed again, it
    // gets the inherited handling.
    if (this._suggestions?.isOpen()) {
      event.setMarked();
      // browsers empty a search by this key
      event.preventDefault();
      this.suggest(false);
    } else {
      super.onkawescape(event);
    }
  }

  override onkawdown(event: ControlEvent): void {
    this._suggestions?.move(1, event);
  }

  override onkawup(event: ControlEvent): void {
    this._suggestions?.move(-1, event);
  }

  /** Going to a suggestion is no leaving. */
  override onkawfocusleave(event: ControlEvent): void {
    if (!this._suggestions?.hasFocus()) {
      this.suggest(false);
      super.onkawfocusleave(event);
    }
  }

  override onBeforeRendering(): void {
    super.onBeforeRendering();
    this._updateClearIcon();
  }

  override onAfterRendering(): void {
    super.onAfterRendering();
    this._suggestions?.update();
  }

  getOverflowToolbarConfig(): OverflowToolbarConfig {
    return {
      canOverflow: true,
      autoCloseEvents: ['search'],
      propsUnrelatedToSize: ['enabled', 'value'],
    };
  }

  /**
   * The DOM and the property both hold the text before any listener hears of it. In a field that
   * can't be changed nothing happens at all, not even for Enter.
   */
  _search(text: string, suggestionItem?: SuggestionItem, clearButtonPressed = false): void {
    if (this._isChangeable()) {
      this.suggest(false).updateDomValue(text)._follow(text);
      this.onChange(null, null, text);
      this.fireSearch({ query: coreItems.queryOf(text), suggestionItem, clearButtonPressed });
    }
  }

  /**
   * Counts as typing first and as a search afterwards: listeners get "liveChange" with an empty
   * value, then "search" with `clearButtonPressed` set to true.
   */
  _clear(): void {
    if (this._isChangeable()) {
      this.focus();
      this.updateDomValue('')._showTyped('');
      this._search('', undefined, true);
    }
  }

  _showTyped(value: string): void {
    this._follow(value);
    this._suggestions?.update();
    this.fireLiveChange({ value, newValue: value });
  }

  /** The value follows each key, so that listeners of "liveChange" can read it. */
  _follow(value: string): void {
    this._typedFrom = undefined;
    // Suppresses the rendering that a new value would otherwise cause at each key, so the clear
    // icon has to be updated here by hand.
    this.setProperty('value', value, true)._updateClearIcon();
  }

  _updateClearIcon(): void {
    this._clearIcon.setVisible(!!this.getValue());
  }
}
export default SearchField;
