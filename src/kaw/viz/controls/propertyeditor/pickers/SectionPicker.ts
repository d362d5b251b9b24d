/*
 * Offers sections in a dropdown and reports the chosen one as the picked item. The dropdown knows
 * just the ids, so a map from id to Section turns its answer back into an object. Both are filled
 * together by sections(), which has to run before a section can be shown as selected.
 */
import { ListItem } from '../../../../ui/core/ListItem.ts';
import { TooltipBase } from '../../../../ui/core/TooltipBase.ts';
import LangManager from '../../common/managers/LangManager.ts';
import className from '../../common/utils/className.ts';
import type Section from '../sections/Section.ts';
import createDropdown from '../utils/createDropdown.ts';
import PickerBase from './PickerBase.ts';

/** Chooses what of a chart is edited. */
export class SectionPicker extends PickerBase<Section, { sections?: readonly Section[] }> {
  static {
    className(this, 'kaw.viz.controls.propertyeditor.pickers.SectionPicker');
  }

  private readonly _sections = new Map<string, Section>();
  private readonly _dropdown = this._parts.place(
    createDropdown({
      tooltip: LangManager.get('PROPERTY_EDITOR_SECTION'),
      // For an id that is not in the map this passes undefined, and the present section is then
      // announced again.
      change: (id) => this._changePickedItem(this._sections.get(id)),
    }),
    this._dom$,
  );

  constructor(
    ...given: ConstructorParameters<typeof PickerBase<Section, { sections?: readonly Section[] }>>
  ) {
    super(...given);
    // they separate the groups
    this._dropdown.getList().setHideDisabledItems(false);
    // The list comes first, as the key that pickedItem() selects must already be among the items.
    // PickerBase has stored the item by now, but the dropdown does not show it yet.
    this.sections(this._config?.sections);
    if (this._pickedItem) {
      this.pickedItem(this._pickedItem);
    }
  }

  /** In the order in which they are offered. */
  sections(sections: readonly Section[] = []): this {
    // Sections have to arrive sorted by group, because a separator is added wherever the index
    // changes: 0, 0, 1, 1, 2 gives two separators, but 0, 1, 0 gives two as well and splits the
    // first group. Starting at 0 keeps a separator from opening the list when group 0 comes first.
    let group = 0;
    this._dropdown.destroyItems();
    this._sections.clear();

    for (const section of sections) {
      const { id: key, caption: text, groupIndex } = section;
      if (groupIndex !== group) {
        group = groupIndex;
        const tooltip = new TooltipBase({ text: '' });
        this._dropdown.addItem(new ListItem({ text: '------', enabled: false, tooltip }));
      }
      this._sections.set(key, section);
      this._dropdown.addItem(new ListItem({ key, text }));
    }
    return this;
  }

  override pickedItem(): Section | undefined;
  override pickedItem(section: Section): this;
  override pickedItem(...given: [] | [Section]) {
    if (given.length === 0) {
      return this._pickedItem;
    }
    // Selects by id, so an equal section from another list will do.
    this._dropdown.setSelectedKey(given[0].id);
    return super.pickedItem(given[0]);
  }
}
export default SectionPicker;
