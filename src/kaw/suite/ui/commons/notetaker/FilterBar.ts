/*
 * Turns presses on a row of buttons into filter criteria, which the note taker holds; the bar
 * keeps no copy of them. Thumbs, the button for all, ticked tags and search words go through
 * change, which merges them into the criteria there. In the other direction, update sets the
 * buttons by those criteria and by the text in the search field. The bar itself runs update just
 * once, at the end of construction, so criteria that change later show only after a further call.
 * Ticked tags wait for a timer, which destroy stops.
 */
import { Timers } from '../../../../base/util/Timers.ts';
import { Button } from '../../../../m/Button.ts';
import { List } from '../../../../m/List.ts';
import { SearchField } from '../../../../m/SearchField.ts';
import { StandardListItem } from '../../../../m/StandardListItem.ts';
import { ToggleButton } from '../../../../m/ToggleButton.ts';
import type { Control } from '../../../../ui/core/Control.ts';
import type { NoteTaker } from '../NoteTaker.ts';
import getText from '../util/getText.ts';
import withTexts from '../util/withTexts.ts';
import type { Criteria } from './noteFilter.ts';
import slidingPanel from './slidingPanel.ts';
import { ThumbPair } from './ThumbPair.ts';
import tagTexts from './tagTexts.ts';

const SELECTED = 'kawSuiteUiCommonsNoteTakerFilterButtonSelected';

/** The panel has closed by then, in milliseconds. */
const PANEL_TIME = 400;

/** The buttons by which the user chooses what notes to see, with a panel for tags and one for words. */
export class FilterBar {
  readonly homeButton: Button;
  readonly tagButton: Button;
  readonly thumbs: ThumbPair;
  readonly allButton: ToggleButton;
  readonly tagList: List;
  readonly cancelButton: Button;
  readonly applyButton: Button;
  readonly searchField: SearchField;
  readonly searchButton: Button;
  /**
   * Flips when the slide begins, not when it ends.
   */
  isTagPanelOpen = false;
  isSearchPanelOpen = false;
  private readonly taker: NoteTaker;
  private readonly timers = new Timers();

  constructor(taker: NoteTaker) {
    // Comes first, because createButton reads it for the ids.
    this.taker = taker;
    this.homeButton = this.createButton('home-button', 'kaw-icon://home', 'HOME', () =>
      taker._getCarousel().scrollToStart(),
    );
    this.tagButton = this.createButton('filterTag-button', 'kaw-icon://tags', 'FILTER_TAG', () =>
      this.toggleTagPanel(),
    );
    this.thumbs = new ThumbPair({
      getId: (direction) => taker.getId(`filter-thumb-${direction}-button`),
      textKey: 'NOTETAKER_BUTTON_FILTER',
      selectedClass: SELECTED,
      // A rating carries both flags, so it replaces both in the criteria. Releasing a thumb gives
      // false twice, which means any rating.
      onRate: (rating) => this.change(rating),
    });
    this.allButton = withTexts(
      new ToggleButton(taker.getId('filter-all-button'), {
        type: 'Transparent',
        press: () => this.change({ thumbUp: false, thumbDown: false }),
      }),
      { text: 'NOTETAKER_BUTTON_FILTER_ALL_TEXT', tooltip: 'NOTETAKER_BUTTON_FILTER_ALL_TOOLTIP' },
    );
    this.tagList = withTexts(
      new List(taker.getId('filterTag-list'), {
        mode: 'MultiSelect',
        // a press anywhere on an entry ticks it
        itemPress: (event) => {
          const item = event.getParameter('listItem')!;
          item.setSelected(!item.getSelected());
        },
      }),
      { noDataText: 'NOTETAKERFEEDER_TAG_LIST_EMPTY' },
    );
    // Only closes the panel. The ticks take effect through the timer that toggleTagPanel starts.
    this.applyButton = withTexts(
      new Button(taker.getId('filterTag-apply'), { press: () => this.toggleTagPanel() }),
      { text: 'NOTETAKERFEEDER_BUTTON_APPLY' },
    );
    this.cancelButton = withTexts(
      new Button(taker.getId('filterTag-cancel'), {
        type: 'Transparent',
        press: () => this.cancelTags(),
      }),
      { text: 'NOTETAKERFEEDER_BUTTON_CANCEL' },
    );
    this.searchField = new SearchField(taker.getId('filter-search-field'), {
      search: (event) => this.search(event.getParameter('query') ?? ''),
    });
    this.searchButton = this.createButton(
      'filter-search-button',
      'kaw-icon://search',
      'SEARCH',
      () => this.toggleSearchPanel(),
    );
    // Comes last, because it uses the thumbs, the buttons and the search field made above.
    this.update();
  }

  getControls(): Control[] {
    // The pair of thumbs is no control itself, so its two buttons are listed singly.
    return [
      ...[this.homeButton, this.tagButton, this.thumbs.up, this.thumbs.down],
      ...[this.allButton, this.tagList, this.cancelButton, this.applyButton],
      ...[this.searchField, this.searchButton],
    ];
  }

  destroy(): void {
    // A pending timer would otherwise still read the tag list and set criteria after the bar is
    // done with.
    this.timers.stopAll();
  }

  /** Has the buttons show what the notes are filtered by. */
  update(): void {
    const { thumbUp = false, thumbDown = false } = this.criteria;
    const tags = this.criteria.tags ?? [];
    // Taken from the field as it stands, not from the criteria, which hold the parsed words.
    const words = this.searchField.getValue();
    // With no criteria at all both flags default to false, so the button for all is the one shown
    // as pressed.
    const isOfAnyRating = !thumbUp && !thumbDown;
    this.thumbs.show({ thumbUp, thumbDown });
    this.allButton.setPressed(isOfAnyRating).toggleStyleClass(SELECTED, isOfAnyRating);

    this.tagButton.toggleStyleClass(SELECTED, tags.length > 0);
    withTexts(this.tagButton, {
      tooltip: () =>
        tags.length > 0
          ? `${getText('NOTETAKER_BUTTON_FILTER_TAG_APPLY_SELECTED_TOOLTIP')}: ${tags.join(' ')}`
          : getText('NOTETAKER_BUTTON_FILTER_TAG_TOOLTIP'),
    });

    const tooltip = () =>
      words
        ? `${getText('NOTETAKER_BUTTON_SEARCHED_BY_TOOLTIP')}: ${words}`
        : getText('NOTETAKER_BUTTON_SEARCH_TOOLTIP');
    withTexts(this.searchButton, { tooltip }).toggleStyleClass(SELECTED, !!words);
    withTexts(this.searchField, { tooltip });
  }

  // tags

  /** What is ticked counts once the panel has closed. */
  toggleTagPanel(): void {
    // Flipped first, since the steps below and the delayed filterByTags go by the new state.
    this.isTagPanelOpen = !this.isTagPanelOpen;
    if (this.isTagPanelOpen) {
      this.offerTags();
    }
    slidingPanel.slide(this.taker.getDomRef('filterTag-panel'), this.isTagPanelOpen);
    if (this.isTagPanelOpen) {
      this.tagList.focus();
    }
    // Started on opening too, but filterByTags then finds the panel open and does nothing. After
    // closing, the notes are filtered only when the slide is over.
    this.timers.restart('tags', () => this.filterByTags(), PANEL_TIME);
  }

  /** Closes the panel, and forgets what was ticked. */
  cancelTags(): void {
    // Must run while the panel is open, as the toggle would open a closed one. The list is rebuilt
    // from the criteria first, so the timer later finds the ticks of before and not the dropped
    // ones.
    this.offerTags();
    this.toggleTagPanel();
    this.tagButton.focus();
  }

  /** Also those that are ticked and that no note in view has, as after going on to other notes. */
  private offerTags(): void {
    const tags = this.criteria.tags ?? [];
    this.tagList.destroyItems();
    // With b in the criteria and a and b in use, the list offers a and b once each, with b ticked.
    // The plain sort puts capitals before small letters.
    for (const tag of [...new Set([...tags, ...this.taker.getAllTags()])].sort()) {
      const item = new StandardListItem({ type: 'Active', selected: tags.includes(tag) });
      this.tagList.addItem(item.setTitle(tag));
    }
  }

  private filterByTags(): void {
    const items = this.tagList.getSelectedItems() as StandardListItem[];
    const tags = items.map((item) => item.getTitle());
    // The comparison depends on order. Ticked items are read in the sorted order of the list, so
    // tags that were set from here compare equal when nothing was ticked or unticked, and the
    // criteria are not set again.
    if (!this.isTagPanelOpen && String(tags) !== String(this.criteria.tags ?? [])) {
      this.change({ tags });
    }
  }

  // words

  private toggleSearchPanel(): void {
    // Closing this panel applies nothing: words count only when the field fires its search event.
    this.isSearchPanelOpen = !this.isSearchPanelOpen;
    slidingPanel.slide(this.taker.getDomRef('search-panel'), this.isSearchPanelOpen);
    if (this.isSearchPanelOpen) {
      this.searchField.focus();
    }
  }

  private search(query: string): void {
    this.change({ search: tagTexts.parse(query) });
  }

  // criteria

  private get criteria(): Criteria {
    // Without criteria an empty object stands in, so callers can read and spread it freely.
    return this.taker.getFilterCriteria() ?? {};
  }

  private change(criteria: Criteria): void {
    // Parts not named stay: thumbUp with tag a, changed by a rating of thumbDown, gives thumbDown
    // with tag a. The result is a new object, and the one the taker gave is not modified.
    this.taker.setFilterCriteria({ ...this.criteria, ...criteria });
  }

  /**
   * The key is the middle of a text key: FILTER_TAG becomes NOTETAKER_BUTTON_FILTER_TAG_TOOLTIP.
   * For the tag and search buttons, update replaces this tooltip.
   */
  private createButton(suffix: string, icon: string, key: string, press: () => void): Button {
    return withTexts(
      new Button(this.taker.getId(suffix), {
        icon,
        type: 'Transparent',
        press,
      }),
      { tooltip: `NOTETAKER_BUTTON_${key}_TOOLTIP` },
    );
  }
}

export default FilterBar;
