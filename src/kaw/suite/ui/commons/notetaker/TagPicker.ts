/*
 * Lets the user put together the tags of a note as one line of text. The owner calls open with the
 * known and the chosen tags; a press on a list entry works that tag into the text, and applying
 * hands the text over in an event. Neither apply nor cancel closes the panel, so the listener has
 * to call close. The list and the two buttons are made in init, while the input comes from outside
 * and may be absent.
 */
import { Button } from '../../../../m/Button.ts';
import { Input } from '../../../../m/Input.ts';
import { List } from '../../../../m/List.ts';
import { StandardListItem } from '../../../../m/StandardListItem.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import type { ControlEvent } from '../../../../ui/events/ControlEvent.ts';
import '../library.ts';
import withTexts from '../util/withTexts.ts';
import slidingPanel from './slidingPanel.ts';
import TagPickerRenderer from './TagPickerRenderer.ts';
import tagTexts from './tagTexts.ts';

/** A panel in which the user types the tags of a note, or picks them from those in use. */
export class TagPicker extends Control {
  static {
    // Shared by the parts that the picker makes for itself, as opposed to the input, which is a
    // public aggregation.
    const hidden = { multiple: false, visibility: 'hidden' } as const;
    declareClass(this, 'kaw.suite.ui.commons.notetaker.TagPicker', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        aggregations: {
          input: { type: 'kaw.m.Input', multiple: false },
          _list: { type: 'kaw.m.List', ...hidden },
          _apply: { type: 'kaw.m.Button', ...hidden },
          _cancel: { type: 'kaw.m.Button', ...hidden },
        },
        events: { apply: { parameters: { text: { type: 'string' } } }, cancel: {} },
      },
      renderer: TagPickerRenderer,
    });
  }

  /**
   * Only declared, because init sets it during super(), and a real class field would be defined
   * after that and overwrite the value.
   */
  declare _isOpen: boolean;

  constructor(...args: Arguments<TagPicker>) {
    super(...args);
  }

  /** Its parts have the ids of the owner, and a suffix. */
  static createFor(owner: Control): TagPicker {
    const input = withTexts(new Input(owner.getId('inputTag')), {
      placeholder: 'NOTETAKERFEEDER_TAG_INPUT_PLACEHOLDER',
    });
    return new TagPicker(owner.getId('selectTag'), { input });
  }

  override init(): void {
    this._isOpen = false;
    const list = withTexts(
      new List(this.getId('list'), {
        // A press changes the text in the input and applies nothing yet.
        itemPress: (event) =>
          this._complete((event.getParameter('listItem') as StandardListItem).getTitle()),
      }),
      { noDataText: 'NOTETAKERFEEDER_TAG_LIST_EMPTY' },
    );
    const apply = withTexts(new Button(this.getId('apply'), { press: () => this._apply() }), {
      text: 'NOTETAKERFEEDER_BUTTON_APPLY',
    });
    const cancel = withTexts(
      new Button(this.getId('cancel'), {
        type: 'Transparent',
        press: () => this.fireCancel(),
      }),
      { text: 'NOTETAKERFEEDER_BUTTON_CANCEL' },
    );
    this.setAggregation('_list', list, true).setAggregation('_apply', apply, true);
    this.setAggregation('_cancel', cancel, true);
  }

  /** Offers the known tags, and shows those that are chosen already. */
  open(known: string[], chosen: string[]): void {
    // The entries are made anew on each opening, in the order given and without removing
    // duplicates.
    const list = this.getAggregation('_list')!;
    list.destroyItems();
    for (const tag of known) {
      list.addItem(new StandardListItem({ type: 'Active' }).setTitle(tag));
    }
    // The panel starts to open before the input gets the focus, as an element that is not
    // displayed cannot take it.
    this._slide(true);
    this.getInput()?.setValue(tagTexts.write(chosen)).focus();
  }

  close(): void {
    // Fires no event and leaves the text alone; the next open overwrites it.
    this._slide(false);
  }

  isOpen(): boolean {
    return this._isOpen;
  }

  override onkawenter(event: ControlEvent): void {
    // Enter applies only from within the input. On the list or the buttons it is left to them.
    if (event.srcControl === this.getInput()) {
      event.setMarked();
      this._apply();
    }
  }

  _apply(): void {
    // Reads what stands in the field at this moment, which its value property may not have yet.
    this.fireApply({ text: this.getInput()?.getDOMValue() ?? '' });
  }

  _complete(tag: string): void {
    const input = this.getInput();
    input?.setValue(tagTexts.complete(input.getDOMValue(), tag)).focus();
  }

  private _slide(isOpen: boolean): void {
    // The renderer reads this flag, so a rendering after this point writes the panel in its new
    // state.
    this._isOpen = isOpen;
    slidingPanel.slide(this.getDomRef('panel'), isOpen);
  }
}
export default TagPicker;
