/*
 * Builds the side panel with the list of selected values, the settings button and the entry that
 * applies the filter, and also the link for the middle of the circle. The quadrants of the owner
 * keep the selection, and the list is only a picture of it: deleting an entry goes to the quadrant
 * it came from and doesn't touch the list, which showSelection builds anew.
 */
import { Button } from '../../../../m/Button.ts';
import { GroupHeaderListItem } from '../../../../m/GroupHeaderListItem.ts';
import { HBox } from '../../../../m/HBox.ts';
import { Label } from '../../../../m/Label.ts';
import { Link } from '../../../../m/Link.ts';
import { List } from '../../../../m/List.ts';
import { ScrollContainer } from '../../../../m/ScrollContainer.ts';
import { VBox } from '../../../../m/VBox.ts';
import Keys from '../../../../ui/events/KeyCodeTable.ts';
import type { TargetFilter } from '../TargetFilter.ts';
import getText from '../util/getText.ts';
import withTexts from '../util/withTexts.ts';
import { TargetFilterListItem } from './TargetFilterListItem.ts';

/** Lists what is selected, beside the circle. */
export class SelectionPanel {
  readonly panel: VBox;
  /** In the middle of the circle. */
  readonly showSelectedLink: Link;

  private readonly owner: TargetFilter;
  private readonly label: Label;
  private readonly list: List;
  private readonly showSelectedLabel = new Label();

  constructor(owner: TargetFilter) {
    this.owner = owner;
    this.list = new List(owner.getId('selection'), {
      mode: 'Delete',
      showNoData: false,
      delete: (event) => {
        const item = event.getParameter('listItem') as TargetFilterListItem;
        // The item carries the index of its quadrant and the key of its value, both given by
        // showSelection, so nothing has to be searched for.
        owner._aQuadrants[item.getIndex()].removeFilter(item.getKey());
      },
    });
    this.label = new Label({ labelFor: this.list.getId() });
    this.showSelectedLink = new Link(owner.getId('show'), {
      wrapping: true,
      press: () => owner._apply(),
    });
    const settings = withTexts(
      new Button(owner.getId('settings'), {
        icon: 'kaw-icon://action-settings',
        type: 'Transparent',
        press: () => owner._variants.toggle(),
      }),
      { tooltip: 'TARGETFILTER_SETTINGS_TEXT' },
    );
    this.panel = new VBox({
      items: [
        new HBox({
          justifyContent: 'SpaceBetween',
          alignItems: 'Center',
          items: [this.label, settings],
        }),
        new ScrollContainer({ vertical: true, content: this.list }).addStyleClass(
          'kawSuiteUiTFSelection',
        ),
        this.createShowSelectedBox(),
      ],
    });
  }

  /** One entry for the keyboard, although it looks like a text and a button. */
  private createShowSelectedBox(): HBox {
    const search = withTexts(
      new Button(this.owner.getId('search'), {
        icon: 'kaw-icon://search',
        type: 'Transparent',
        press: () => this.owner._apply(),
      }),
      { tooltip: 'TARGETFILTER_SEARCH_TEXT' },
    );
    const box = new HBox({ alignItems: 'Center', items: [this.showSelectedLabel, search] });
    box.addEventDelegate({
      // Set after each rendering, since the box doesn't render these attributes itself. The box
      // takes the one tab stop, and the label and the button inside it are taken out of the tab
      // order.
      onAfterRendering: () => {
        box.getDomRef()?.setAttribute('tabindex', '0');
        box.getDomRef()?.setAttribute('role', 'button');
        this.showSelectedLabel.getDomRef()?.setAttribute('tabindex', '-1');
        search.getDomRef()?.setAttribute('tabindex', '-1');
      },
      onkeydown: (event) => {
        if (event.which === Keys.ENTER || event.which === Keys.SPACE) {
          // Keeps the space key from scrolling the page. The press is then fired on the button, so
          // that keyboard and mouse end in the same handler.
          event.preventDefault();
          search.firePress();
        }
      },
    });
    return box.addStyleClass('kawSuiteUiTFShowSelected');
  }

  /**
   * Lists the selected values in the order in which their quadrants were used. They go through setters: as
   * settings, those with braces would be read as bindings.
   */
  showSelection(count: number): void {
    this.list.destroyItems();
    // The history holds indexes of quadrants. With 2 and 0 in it, the header and values of
    // quadrant 2 come first, then those of quadrant 0.
    for (const index of this.owner._aSelectionHistory) {
      const quadrant = this.owner._aQuadrants[index];
      const header = new GroupHeaderListItem({ upperCase: false });
      this.list.addItem(header.setTitle(quadrant._oColumn?.getTitle()));
      for (const { key, text } of quadrant.getFiltersSet()) {
        this.list.addItem(new TargetFilterListItem({ index }).setTitle(text).setKey(key));
      }
    }
    withTexts(this.label, {
      text: () => `${getText('TARGETFILTER_YOUR_SELECTION_TEXT')} (${count})`,
    });
  }

  /**
   * The label beside the search button gets the number of rows in brackets, the link in the circle
   * the same words without it.
   */
  showCount(rows: string, hasSelection: boolean): void {
    const text = `TARGETFILTER_SHOW_${hasSelection ? 'SELECTED' : 'ALL'}_TEXT`;
    withTexts(this.showSelectedLabel, { text: () => `${getText(text)} (${rows})` });
    withTexts(this.showSelectedLink, { text });
  }
}

export default SelectionPanel;
