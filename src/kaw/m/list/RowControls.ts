/** The controls that a row shows for its list's mode and for its own type. Each is made when first needed. */
import type { Control } from '../../ui/core/Control.ts';
import { Icon } from '../../ui/core/Icon.ts';
import IconPool from '../../ui/core/IconPool.ts';
import { InvisibleText } from '../../ui/core/InvisibleText.ts';
import ShortcutHintsMixin from '../../ui/core/ShortcutHintsMixin.ts';
import Parameters from '../../ui/core/theming/Parameters.ts';
import Device from '../../ui/Device.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import { Button } from '../Button.ts';
import { CheckBox } from '../CheckBox.ts';
import type { ListItemBase } from '../ListItemBase.ts';
import { RadioButton } from '../RadioButton.ts';
import getText from '../shared/getText.ts';

/** Two presses within this time are one double press, in milliseconds. */
const DOUBLE_PRESS = 300;

let deleteIconURI: string | undefined;
/** By list, when one of its delete buttons was last pressed, on the clock of the events. */
const deletePressed = new WeakMap<object, number>();

export class RowControls {
  readonly _row: ListItemBase;
  _delete: Button | undefined;
  _detail: Button | undefined;
  _navigation: Icon | undefined;
  _multiSelect: CheckBox | undefined;
  _singleSelect: RadioButton | undefined;

  constructor(row: ListItemBase) {
    this._row = row;
  }

  destroy(): void {
    for (const control of [
      this._delete,
      this._detail,
      this._navigation,
      this._multiSelect,
      this._singleSelect,
    ]) {
      control?.destroy('KeepDom');
    }
  }

  showSelected(selected: boolean): void {
    this._multiSelect?.setSelected(selected);
    this._singleSelect?.setSelected(selected);
  }

  getDelete(create?: boolean): Button | undefined {
    if (create) {
      deleteIconURI ??= IconPool.getIconURI(
        Parameters.get('_kaw_m_ListItemBase_DeleteIcon') || 'decline',
      );
      this._delete ??= this._createButton('imgDel', deleteIconURI, 'LIST_ITEM_DELETE_SHORTCUT')
        .addStyleClass('kawMLIBIconDel kawMLIBSelectD')
        .attachPress(() => this._row.informList('Delete'))
        .addDelegate({ ontap: (event) => ignoreSecondPress(event, this._row) }, true);
      setTooltip(this._delete, 'LIST_ITEM_DELETE');
    }
    return this._delete;
  }

  getDetail(create?: boolean): Button | undefined {
    if (create) {
      const hint = Device.os.macintosh ? 'LIST_ITEM_EDIT_SHORTCUT_MAC' : 'LIST_ITEM_EDIT_SHORTCUT';
      this._detail ??= this._createButton('imgDet', this._row.DetailIconURI, hint)
        .addStyleClass('kawMLIBType kawMLIBIconDet')
        .attachPress(() => this._row._getInput().fireDetail());
      setTooltip(this._detail, 'LIST_ITEM_EDIT');
    }
    return this._detail;
  }

  getNavigation(create?: boolean): Icon | undefined {
    if (create) {
      this._navigation ??= this._adopt(
        new Icon(this._row.getId('imgNav'), {
          src: this._row.NavigationIconURI,
          useIconTooltip: false,
          decorative: false,
          noTabStop: true,
        }).addStyleClass('kawMLIBType kawMLIBImgNav'),
      );
      setTooltip(this._navigation, 'LIST_ITEM_NAVIGATION_ICON');
    }
    return this._navigation;
  }

  getMultiSelect(create?: boolean): CheckBox | undefined {
    if (create) {
      this._multiSelect ??= this._connect(
        new CheckBox(this._row.getId('selectMulti'), { activeHandling: false })
          .addStyleClass('kawMLIBSelectM')
          .attachSelect((event) => this._select(event.getParameter('selected'))),
      );
      this._multiSelect.setProperty('selected', this._row.getSelected(), true);
    }
    return this._multiSelect;
  }

  /** The list sees to it that only one row is selected, so each button is a group of its own. */
  getSingleSelect(create?: boolean): RadioButton | undefined {
    if (create) {
      const id = this._row.getId('selectSingle');
      this._singleSelect ??= this._connect(
        new RadioButton(id, { groupName: id, selected: this._row.getSelected() })
          .addStyleClass('kawMLIBSelectS')
          .attachSelect(() => this._select(true)),
      );
    }
    return this._singleSelect;
  }

  _createButton(suffix: string, icon: string, hintKey: string): Button {
    const button = new Button(this._row.getId(suffix), { icon, type: 'Transparent' });
    button.useEnabledPropagator(false);
    ShortcutHintsMixin.addConfig(button, { messageBundleKey: hintKey }, button);
    return this._adopt(button);
  }

  _connect<Box extends CheckBox | RadioButton>(box: Box): Box {
    const labelId = InvisibleText.getStaticId('kaw.m', 'LIST_ITEM_SELECTION');
    if (labelId) {
      box.addAriaLabelledBy(labelId);
    }
    box.useEnabledPropagator(false);
    box.addEventDelegate({ onkeydown: (event) => this._row.informList('KeyDown', event) });
    this._adopt(box);
    return box;
  }

  _select(selected: boolean): void {
    this._row.setSelected(selected).informList('Select', selected);
  }

  _adopt<Part extends Control>(control: Part): Part {
    control.setParent(this._row, null, true);
    return control;
  }
}
export default RowControls;

/** Before each rendering, so that the text follows the language. */
function setTooltip(control: Control, key: string): void {
  control.setAggregation('tooltip', getText(key), true);
}

/** The row that has moved up meanwhile would be deleted too. */
function ignoreSecondPress(event: ControlEvent, row: ListItemBase): void {
  const { timeStamp = 0 } = event.originalEvent ?? event;
  const list = row.getList() ?? row;
  const before = deletePressed.get(list) ?? Number.NEGATIVE_INFINITY;
  if (timeStamp - before < DOUBLE_PRESS) {
    event.stopImmediatePropagation(true);
  } else {
    deletePressed.set(list, timeStamp);
  }
}
