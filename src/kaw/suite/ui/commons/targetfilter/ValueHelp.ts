/*
 * Lets the user tick values in a searchable dialog and hands the ticked ones to the quadrant.
 * Opening copies the quadrant's filters into `choices` and binds the rows to its column. From then
 * on each row reads its tick from that map and writes changes back to it, so the map rather than
 * the list holds the selection while searches swap the rows. Confirming passes on the ticked
 * values, cancelling drops them, and both leave the map empty.
 */
import Log from '../../../../base/Log.ts';
import { SelectDialog } from '../../../../m/SelectDialog.ts';
import type { Context } from '../../../../ui/model/Context.ts';
import { Filter } from '../../../../ui/model/Filter.ts';
import type { ListBinding } from '../../../../ui/model/ListBinding.ts';
import getText from '../util/getText.ts';
import serviceList from '../util/serviceList.ts';
import keyOf from './keyOf.ts';
import { TargetFilterListItem } from './TargetFilterListItem.ts';
import type { TargetFilterQuadrant } from './TargetFilterQuadrant.ts';

interface Choice {
  value: unknown;
  isSelected: boolean;
}

/** The dialog in which the user picks from all values of a quadrant's column. */
export class ValueHelp {
  readonly dialog: SelectDialog;
  /** By key: what was selected at the opening, and all that the user has ticked or unticked since. */
  readonly choices = new Map<string, Choice>();

  private readonly quadrant: TargetFilterQuadrant;

  constructor(quadrant: TargetFilterQuadrant) {
    this.quadrant = quadrant;
    this.dialog = new SelectDialog(quadrant.getId('browser'), {
      multiSelect: true,
      liveChange: (event) =>
        this.search(event.getParameter('value'), event.getParameter('itemsBinding')),
      confirm: () => this.confirm(),
      cancel: () => this.choices.clear(),
    });
    // the choices know better what was selected, also in another column
    this.dialog._getList().setRememberSelections(false);
  }

  open(): void {
    const { quadrant, dialog, choices } = this;
    const column = quadrant._oColumn;
    if (!column) {
      return;
    }
    // The map has to be filled before the items are bound, because the formatter of `selected`
    // looks up each row's value in it.
    choices.clear();
    for (const [key, { filter }] of quadrant._oFilters) {
      choices.set(key, { value: filter.oValue1, isSelected: true });
    }
    dialog.bindAggregation('items', {
      ...quadrant._getValuesBinding(column),
      factory: (id: string, context: Context) => this.createItem(id, context),
    });
    dialog.setTitle(column.getTitle()).open();
  }

  /** Whether the value of a row starts selected. */
  isSelected(value: unknown): boolean {
    // A value without an entry counts as not selected. Null, undefined and the empty string share
    // the key '', and so one choice.
    return !!this.choices.get(keyOf(value))?.isSelected;
  }

  private createItem(id: string, _context: Context): TargetFilterListItem {
    const column = this.quadrant._oColumn!;
    const path = column.getPath();
    const measure = this.quadrant._getMeasure();
    const item = new TargetFilterListItem(id, {
      index: this.quadrant.getIndex(),
      key: { path, formatter: keyOf, targetType: 'any' },
      title: { path, type: column.getType() },
      description: {
        path: measure?.getPath(),
        type: measure?.getType(),
        formatter: (count: unknown) => `${count} ${getText('TARGETFILTER_ENTRIES_TEXT')}`,
      },
      selected: { path, targetType: 'any', formatter: (value: unknown) => this.isSelected(value) },
    });
    // Unticking stores false instead of deleting the entry; `confirm` leaves such entries out.
    item._onSelected = ({ getBindingContext }, isSelected) => {
      const value = getBindingContext.call(item)?.getProperty(path);
      this.choices.set(keyOf(value), { value, isSelected });
    };
    return item;
  }

  private search(text: string, binding: ListBinding | undefined): void {
    const column = this.quadrant._oColumn!;
    const type = column.getType();
    const path = column.getPath();
    try {
      // Parsing comes before filtering, so text that the type rejects, such as 'abc' for a number,
      // throws before the binding is touched and leads to an emptied list. Empty text is not
      // parsed and removes the filter.
      const value = text && type.parseValue(text, 'string');
      const isText =
        type.getName() === 'String' && !!binding && serviceList.holdsText(binding, path);
      binding?.filter(text ? [new Filter(path, isText ? 'Contains' : 'EQ', value)] : []);
    } catch {
      Log.warning(`'${text}' is not valid ${type.getName()}`);
      this.dialog.removeAllItems();
    }
  }

  private confirm(): void {
    // The ticked entries are gathered in an array of their own, so clearing the map does not lose
    // them.
    const selected = [...this.choices.values()].filter(({ isSelected }) => isSelected);
    this.choices.clear();
    this.quadrant._select(selected.map(({ value }) => value));
  }
}

export default ValueHelp;
