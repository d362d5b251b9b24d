import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import type { Dialog } from './Dialog.ts';
import getText from './shared/getText.ts';
import './library.ts';

let listLabel: InvisibleText | undefined;
let selectionText: InvisibleText | undefined;

/** What dialogs with a search field and a list to pick from have in common. */
export abstract class SelectDialogBase extends Control {
  static {
    declareClass(this, 'kaw.m.SelectDialogBase', {
      metadata: {
        library: 'kaw.m',
        abstract: true,
        properties: {
          initialFocus: { type: 'kaw.m.SelectDialogInitialFocus', defaultValue: 'List' },
        },
      },
      renderer: null,
    });
  }

  constructor(...args: Arguments<SelectDialogBase>) {
    super(...args);
  }

  /** Set by subclasses. The list is the second control of the dialog's content. */
  declare _oDialog: Dialog;
  declare _oSearchField: Control;

  /** The label of the list, one for all dialogs. */
  static getInvisibleText(): InvisibleText {
    listLabel ??= new InvisibleText().toStatic();
    return listLabel.setText(getText('SELECTDIALOGBASE_LISTLABEL'));
  }

  /** One for all dialogs, which write into it what is selected. */
  static getSelectionIndicatorInvisibleText(): InvisibleText {
    selectionText ??= new InvisibleText().toStatic();
    return selectionText;
  }

  /** The selection describes the dialog for as long as there is one. */
  updateDialogAriaDescribedBy(): void {
    const text = SelectDialogBase.getSelectionIndicatorInvisibleText();
    if (!text.getText()) {
      this._oDialog.removeAriaDescribedBy(text);
    } else if (!this._oDialog.getAriaDescribedBy().includes(text.getId())) {
      this._oDialog.addAriaDescribedBy(text);
    }
  }

  _getInitialFocus(): Control | undefined {
    return this.getInitialFocus() === 'SearchField'
      ? this._oSearchField
      : this._oDialog.getContent()[1];
  }
}

export default SelectDialogBase;
