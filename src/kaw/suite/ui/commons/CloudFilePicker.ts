/*
 * Lets the user walk through the folders of a file share and reports the chosen files, or a folder
 * and a file name, in the select event. The content is built on the first open(), and the table is
 * bound to one folder at a time: opening a folder, going back by a link and changing the share
 * each bind it anew. aVisibleLinks, oNavigationMap and oCurrentParentData describe the current
 * place together and have to change together. Confirming may first look for a file of the same
 * name; after select or cancel the dialog closes and destroys itself.
 */
import Log from '../../../base/Log.ts';
import { Breadcrumbs } from '../../../m/Breadcrumbs.ts';
import { Button } from '../../../m/Button.ts';
import type { CheckBox } from '../../../m/CheckBox.ts';
import type { Column } from '../../../m/Column.ts';
import type { ColumnListItem } from '../../../m/ColumnListItem.ts';
import { Dialog } from '../../../m/Dialog.ts';
import type { HBox } from '../../../m/HBox.ts';
import { Input } from '../../../m/Input.ts';
import { Label } from '../../../m/Label.ts';
import { Link } from '../../../m/Link.ts';
import { Select } from '../../../m/Select.ts';
import type { Table } from '../../../m/Table.ts';
import type { Text } from '../../../m/Text.ts';
import { VBox } from '../../../m/VBox.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Item } from '../../../ui/core/Item.ts';
import { FixFlex } from '../../../ui/layout/FixFlex.ts';
import type { Context } from '../../../ui/model/Context.ts';
import type { ListBinding } from '../../../ui/model/ListBinding.ts';
import type { Context as EntityContext } from '../../../ui/model/odata/v4/Context.ts';
import { ODataModel } from '../../../ui/model/odata/v4/ODataModel.ts';
import { Sorter } from '../../../ui/model/Sorter.ts';
import { CloudFileInfo } from './CloudFileInfo.ts';
import createTable from './filepicker/createTable.ts';
import fileShares, { type ShareItem } from './filepicker/fileShares.ts';
import messages from './filepicker/messages.ts';
import { NewFolder } from './filepicker/NewFolder.ts';
import getText from './util/getText.ts';
import shownFileName from './util/shownFileName.ts';
import './library.ts';
import withTexts from './util/withTexts.ts';

/** What the service calls the kinds of files that applications write. */
const CONTENT_TYPES: Record<string, string> = {
  '.xlsx': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  '.gsheet': 'application/vnd.google-apps.spreadsheet',
};

/**
 * One stop on the way: the id under which oNavigationMap knows the folder, and the text of its
 * link. The root is a step too, but has no entry in the map.
 */
interface Step {
  fileShareItemId: string;
  title: string;
}

/** A dialog in which the user picks files of a share, or the place and the name of one to write. */
export class CloudFilePicker extends Dialog {
  static {
    declareClass(this, 'kaw.suite.ui.commons.CloudFilePicker', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          /** Of the service of the file shares. */
          serviceUrl: { type: 'kaw.ui.core.URI', group: 'Data' },
          /** A model of that service which the application has already. */
          sharedModel: { type: 'object', group: 'Data' },
          filePickerType: { type: 'kaw.suite.ui.commons.FilePickerType', defaultValue: 'Export' },
          filePickerMode: { type: 'kaw.suite.ui.commons.FilePickerModes', defaultValue: 'All' },
          selectionMode: {
            type: 'kaw.suite.ui.commons.FilePickerSelectionMode',
            defaultValue: 'SingleSelect',
          },
          confirmButtonText: { type: 'string', group: 'Appearance' },
          /** The kind of the file to write, as ".xlsx". */
          MIMEType: { type: 'string', group: 'Data' },
          /** Asks before a file is replaced. */
          enableDuplicateCheck: { type: 'boolean', defaultValue: false },
          duplicateMessage: { type: 'string', group: 'Appearance' },
          fileNameMandatory: { type: 'boolean', defaultValue: false },
        },
        events: {
          select: {
            parameters: {
              selectedFolder: { type: 'kaw.suite.ui.commons.CloudFileInfo' },
              selectedFileName: { type: 'string' },
              replaceExistingFile: { type: 'boolean' },
              selectedFiles: { type: 'kaw.suite.ui.commons.CloudFileInfo[]' },
            },
          },
          cancel: {},
        },
      },
      renderer: 'kaw.m.DialogRenderer',
    });
  }

  constructor(...args: Arguments<CloudFilePicker>) {
    super(...args);
  }

  /**
   * These fields are only declared, without initial values. The base constructor runs init(), and
   * field initialisers would run after it and overwrite what init() has set.
   */
  declare oSelectControl: Select;
  declare oFileNameControl: Input;
  declare oBreadcrumbLinkControl: Breadcrumbs;
  declare oTableControl: Table;
  declare oConfirmationButton: Button;
  /** The row in which a new folder gets its name. */
  declare oNewFolderColumnListItem: ColumnListItem | undefined;
  /** The way from the root to the folder that is shown. */
  declare aVisibleLinks: Step[];
  /** The folders on that way, by their ids, without the root. */
  declare oNavigationMap: Map<string, CloudFileInfo>;
  /**
   * The folder that is shown, undefined at the root. Code that needs a record in both cases falls
   * back to _rootData.
   */
  declare oCurrentParentData: CloudFileInfo | undefined;
  /** The root of the share, as soon as the service has told about it. */
  declare _rootData: CloudFileInfo | undefined;
  /** The ticked rows, in the order in which they were ticked. */
  declare oSelectedFiles: ColumnListItem[];
  /** The file that has the wanted name already. */
  declare oReturnedDupFileInfo: ShareItem | undefined;
  declare _newFolder: NewFolder;
  /**
   * Set only if the picker has created its model itself, so that exit() doesn't destroy a model
   * that belongs to the application.
   */
  declare _ownModel: ODataModel | undefined;

  override init(): void {
    super.init();
    this.aVisibleLinks = [];
    this.oNavigationMap = new Map();
    this.oSelectedFiles = [];
    withTexts(this, { title: 'CFP_TITLE' }).setContentWidth('50rem').setContentHeight('32rem');
    this.addStyleClass('kawSuiteUiCloudFilePicker');
    // Escape counts as cancelling: reject() keeps the dialog from closing by itself, and _cancel()
    // fires the event before it closes the picker.
    this.setEscapeHandler(({ reject }: { reject(): void }) => {
      reject();
      this._cancel();
    });
  }

  override exit(): void {
    super.exit();
    this._ownModel?.destroy();
  }

  override open(): this {
    // Built once, and not before the first opening, because type, selection mode and service are
    // read while the controls are created. Changing these properties later doesn't rebuild the
    // content.
    if (!this.oTableControl) {
      this._createDialogContent();
      this._createButton();
    }
    return super.open();
  }

  /**
   * Several files can be ticked only for an upload; in an export, MultiSelect has no effect. The
   * answer also tells whether a checkbox takes the first cell of each row, so _getNameCell() and
   * _checkListForFiles() depend on it.
   */
  _isMultiSelect(): boolean {
    return this.getFilePickerType() === 'Upload' && this.getSelectionMode() === 'MultiSelect';
  }

  // content

  _createDialogContent(): void {
    const serviceUrl = this.getServiceUrl();
    // A shared model wins over the service URL. With neither, the error is logged and the controls
    // are still built, but without a model from here.
    let model = this.getSharedModel() as ODataModel | null;
    if (!model && serviceUrl) {
      model = new ODataModel({ serviceUrl, earlyRequests: true });
      this._ownModel = model;
    }
    if (model) {
      model.setSizeLimit(200);
      this.setModel(model);
    } else {
      Log.error('Invalid Configuration');
    }
    this._newFolder = new NewFolder(this);
    const name = this._createCloudDropdownAndFileNameField();
    this.oBreadcrumbLinkControl = new Breadcrumbs(this.getId('way')).addStyleClass(
      'kawSuiteUiCloudFilePickerWay',
    );
    this.oTableControl = createTable(this);
    this.addContent(
      new FixFlex({
        fixContent: [name, this.oBreadcrumbLinkControl],
        flexContent: this.oTableControl,
        minFlexSize: 160,
      }),
    );
  }

  _createCloudDropdownAndFileNameField(): VBox {
    this.oSelectControl = new Select(this.getId('share'), {
      width: '100%',
      change: () => this._onShareChosen(),
    }).bindItems({
      path: '/FileShares',
      template: new Item({ key: '{FileShare}', text: '{FileShareName}' }),
      templateShareable: false,
      events: {
        // The select has no parent yet and so gets no model from the dialog. Its items are bound
        // once addContent() has attached it, and by then oTableControl exists.
        dataRequested: () => this.oTableControl.setBusy(true),
        dataReceived: (event) => {
          this.oTableControl.setBusy(false);
          this._onRead(event.getParameter('error'));
        },
      },
    });
    // the first share is selected by itself when the shares are there
    this.oSelectControl.addEventDelegate({
      // This runs after every rendering. The empty way marks the first time; without that check, a
      // later rendering would send the user back to the root. Before the shares are there no key
      // is selected, and _onShareChosen() does nothing.
      onAfterRendering: () => {
        if (this.aVisibleLinks.length === 0) {
          this._onShareChosen();
        }
      },
    });
    // For an upload the field only shows the name of the pressed file; typing is left to exports.
    this.oFileNameControl = new Input(this.getId('fileName'), {
      editable: this.getFilePickerType() === 'Export',
      liveChange: () => this._onNameTyped(),
    });
    return new VBox({
      items: [
        withTexts(new Label({ labelFor: this.oSelectControl }), { text: 'CFP_LABEL_SHARE' }),
        this.oSelectControl,
        withTexts(
          new Label({
            labelFor: this.oFileNameControl,
            required: this.getFileNameMandatory(),
          }),
          { text: 'CFP_LABEL_FILE_NAME' },
        ),
        this.oFileNameControl,
      ],
    }).addStyleClass('kawUiSmallMargin');
  }

  _createButton(): void {
    // A text set by the application wins; an empty one falls back to the standard text.
    const text = () => this.getConfirmButtonText() || getText('CFP_BUTTON_CONFIRM');
    this.oConfirmationButton = new Button(this.getId('confirm'), {
      type: 'Emphasized',
      enabled: false,
      press: () => this._confirm(),
    });
    withTexts(this.oConfirmationButton, { text, tooltip: text });
    this.addButton(this.oConfirmationButton);
    this.addButton(
      withTexts(new Button(this.getId('cancel'), { press: () => this._cancel() }), {
        text: 'CFP_BUTTON_CANCEL',
        tooltip: 'CFP_BUTTON_CANCEL',
      }),
    );
    this._setConfirmationButtonEnabled(false);
  }

  // folders

  private _onShareChosen(): void {
    const shareId = this.oSelectControl.getSelectedKey();
    if (shareId) {
      // Ticks and an unfinished new folder belong to the rows still shown, so they go before the
      // table is bound to another share.
      this._clearCheckboxFileSelections();
      this._newFolder.remove();
      this._initializeVisibleLinks();
      this._updateBreadcrumbLinks();
      this._loadFileShareRootFolder(shareId);
    }
  }

  /**
   * Shortens the way to the root, titled with the name of the share, and forgets the folders below
   * it.
   */
  _initializeVisibleLinks(): void {
    const title = this.oSelectControl.getSelectedItem()?.getText() ?? '';
    this.aVisibleLinks = [{ fileShareItemId: fileShares.ROOT, title }];
    this.oBreadcrumbLinkControl.setCurrentLocationText(title);
    this.oNavigationMap.clear();
  }

  /**
   * Binds the table at once and reads the record of the root beside it, because that record says
   * whether documents may be created there, which the buttons depend on. If the read fails, this
   * is only logged, and _rootData stays undefined.
   */
  async _loadFileShareRootFolder(shareId: string): Promise<void> {
    const path = fileShares.getRootPath(shareId);
    this.oNavigationMap.clear();
    this.oCurrentParentData = undefined;
    this._rootData = undefined;
    this._showFolder(path);

    const binding = this._getModel().bindContext(path);
    try {
      await binding.requestObject();
      const context = binding.getBoundContext();
      // the user may have gone on meanwhile
      if (context && !this.oCurrentParentData && shareId === this.oSelectControl.getSelectedKey()) {
        this._rootData = this._createSelectionParameter(undefined, context);
        this._setConfirmationButtonEnabled(undefined, this._rootData);
        this._enableDisableNewFolderBtn();
      }
    } catch (error) {
      Log.error(`The root of the share ${shareId} can't be read`, String(error), String(this));
    } finally {
      // The binding served this one read and goes in either case, after success or failure.
      binding.destroy();
    }
  }

  private _getModel(): ODataModel {
    return this.getModel() as ODataModel;
  }

  /** Another folder starts without a selected file. A name to write stays. */
  private _showFolder(path: string): void {
    if (this.getFilePickerType() === 'Upload') {
      this.oFileNameControl.setValue('');
    }
    this.oTableControl.removeSelections(true);
    // the items of the former folder go at once, also where the service doesn't answer
    this.oTableControl.setBindingContext(null);
    this.oTableControl.setBindingContext(this._getModel().createBindingContext(path));
  }

  /**
   * A folder is opened; a file puts its name into the field, except in multi-selection, where the
   * checkboxes choose. Only for an upload does the press also enable the confirm button, since
   * there the file itself is the choice.
   */
  _onRowPress(row: ColumnListItem): void {
    const context = row.getBindingContext() as EntityContext | null;
    if (!context) {
      return; // that of a new folder
    }
    const read = (property: string) => context.getProperty(property);
    // Without the delay, the table shows that it is busy as soon as the next folder is read.
    this.oTableControl.setBusyIndicatorDelay(0);
    if (fileShares.isFolder(read)) {
      this._openFolder(row, context);
    } else if (!this._isMultiSelect()) {
      this.oFileNameControl.setValue(shownFileName(read('FileShareItemName')));
      if (this.getFilePickerType() === 'Upload') {
        this._setConfirmationButtonEnabled(true);
      }
    }
  }

  private _openFolder(row: ColumnListItem, context: EntityContext): void {
    this._clearCheckboxFileSelections();
    this._newFolder.remove();
    // Record, path and title are all taken from the row, so this has to happen before
    // _showFolder() removes the table's binding context. The path is kept in the record because
    // _goBackTo() binds the table by it later.
    const folder = this._createSelectionParameter(row);
    folder.path = context.getCanonicalPath();
    const fileShareItemId = folder.getFileShareItemId();
    this.oCurrentParentData = folder;
    this.oNavigationMap.set(fileShareItemId, folder);
    this.aVisibleLinks.push({ fileShareItemId, title: this._getNameCell(row).getText() });
    this._updateBreadcrumbLinks();
    this._showFolder(folder.path);
  }

  private _getNameCell(row: ColumnListItem): Text {
    // In multi-selection the checkbox is cell 0 and the name box moves to cell 1. Inside the box,
    // the text is the second item.
    const box = row.getCells()[this._isMultiSelect() ? 1 : 0] as HBox;
    return box.getItems()[1] as Text;
  }

  /**
   * Rebuilds the links from aVisibleLinks: for root, A and B, the first two become links and B is
   * the current location. With the root alone, the way is set up afresh. The confirm button ends
   * up disabled either way, so callers that know the folder enable it afterwards.
   */
  _updateBreadcrumbLinks(): void {
    const way = this.oBreadcrumbLinkControl;
    way.destroyLinks();
    if (this.aVisibleLinks.length > 1) {
      way.setCurrentLocationText(this.aVisibleLinks.at(-1)!.title);
      for (const [position, { title }] of this.aVisibleLinks.slice(0, -1).entries()) {
        // a name with braces would be read as a binding among the settings
        way.addLink(new Link({ press: () => this._goBackTo(position) }).setText(title));
      }
    } else {
      this._initializeVisibleLinks();
      this._enableDisableNewFolderBtn();
    }
    this._setConfirmationButtonEnabled(false);
  }

  /**
   * Cuts the way behind the pressed link: for root, A, B and C, position 1 keeps root and A, while
   * splice returns B and C, whose records then leave the map. The root has no record there, so
   * position 0 loads it from the service again.
   */
  private _goBackTo(position: number): void {
    this._clearCheckboxFileSelections();
    this._newFolder.remove();
    const left = this.aVisibleLinks.splice(position + 1);
    const folder = this.oNavigationMap.get(this.aVisibleLinks[position].fileShareItemId);
    this._updateBreadcrumbLinks();
    this.oCurrentParentData = folder;
    // Has to follow _updateBreadcrumbLinks(), which disables the button.
    this._setConfirmationButtonEnabled(undefined, folder);
    if (folder) {
      for (const { fileShareItemId } of left) {
        this.oNavigationMap.delete(fileShareItemId);
      }
      this._showFolder(folder.path!);
    } else {
      this._loadFileShareRootFolder(this.oSelectControl.getSelectedKey());
    }
  }

  // the table

  /** What the service can't read must not look like a folder without items. */
  _onRead(error?: Error): void {
    const table = this.oTableControl;
    // Without an error this passes undefined, which takes away the text of an earlier failure.
    table.setNoDataText(error && getText('CFP_MESSAGE_UNREADABLE', [error.message]));
    // The text shows only in an empty table, so with rows present the error gets a dialog of its
    // own.
    if (error && table.getItems().length > 0) {
      this._fail(error);
    }
  }

  /**
   * Brings columns, focus and buttons into line with the rows that the table now holds. At the
   * root no folder is set, and the buttons are left to _loadFileShareRootFolder().
   */
  _onTableUpdated(): void {
    this._checkListForFiles();
    if (document.activeElement === document.body) {
      this.oTableControl.focus(); // it went with the row or the link that led here
    }
    const folder = this.oCurrentParentData;
    if (!this.oTableControl.getBusy() && folder) {
      // For an upload the button follows the chosen file and not the permission of the folder, so
      // it isn't touched here.
      if (this.getFilePickerType() === 'Export') {
        this._setConfirmationButtonEnabled(folder.getIsDocumentCreationAllowed(), folder);
      }
      this._enableDisableNewFolderBtn();
    }
  }

  /** Folders without files need no columns for what only files have. */
  _checkListForFiles(): void {
    // The row of a new folder has no context and doesn't count as a file.
    const hasFiles = this.oTableControl.getItems().some((row) => {
      const context = row.getBindingContext();
      return !!context && !fileShares.isFolder((property) => context.getProperty(property));
    });
    const columns = this.oTableControl.getColumns();
    // Relies on the order of the columns: the last four belong to files. In multi-selection the
    // checkbox column at the front joins them, while the name stays visible.
    const ofFiles = [...(this._isMultiSelect() ? [columns[0]] : []), ...columns.slice(-4)];
    for (const column of ofFiles) {
      column.setVisible(hasFiles);
    }
  }

  _onTick(row: ColumnListItem, isTicked: boolean): void {
    // Taking the row out first keeps it from being listed twice, and a row that is ticked again
    // moves to the end.
    this.oSelectedFiles = this.oSelectedFiles.filter((each) => each !== row);
    if (isTicked) {
      this.oSelectedFiles.push(row);
    }
    // Unticking one of several rows leaves the button alone: with two rows ticked, removing the
    // first changes nothing, and removing the second disables it.
    if (isTicked || this.oSelectedFiles.length === 0) {
      this._setConfirmationButtonEnabled(isTicked);
    }
  }

  _clearCheckboxFileSelections(): void {
    // Outside multi-selection the first cell holds no checkbox, so the loop must not run. List and
    // checkboxes are cleared together to stay in step.
    if (this._isMultiSelect()) {
      this.oSelectedFiles = [];
      for (const row of this.oTableControl.getItems() as ColumnListItem[]) {
        (row.getCells()[0] as CheckBox).setSelected(false);
      }
      this._setConfirmationButtonEnabled(false);
    }
  }

  /** Folders stay above files. Asked for the order that it has, a column shows it no more, but keeps it. */
  _fHandleSorting(column: Column, isAscending: boolean): void {
    this._clearCheckboxFileSelections();
    this._newFolder.remove();
    const wanted = isAscending ? 'Ascending' : 'Descending';
    const shown = column.getSortIndicator() === wanted ? 'None' : wanted;
    for (const each of this.oTableControl.getColumns()) {
      each.setSortIndicator(each === column ? shown : 'None');
    }
    // The kind is the first sorter, so the chosen column only orders items of the same kind. The
    // flag is negated because the second argument of a Sorter means descending.
    this.oTableControl
      .getBinding<ListBinding>('items')
      ?.sort([
        new Sorter('FileShareItemKind', true),
        new Sorter(column.data('bindingProperty'), !isAscending),
      ]);
  }

  // new folders

  _enableDisableNewFolderBtn(): void {
    // Until the record of the root has arrived there is no folder here, and the button stays
    // disabled. Afterwards both the permission and the state of the new folder row decide.
    const folder = this.oCurrentParentData ?? this._rootData;
    this._newFolder.button.setEnabled(
      !!folder?.getIsDocumentCreationAllowed() && this._newFolder.canBegin(),
    );
  }

  _makeNewFolderEntry(name: string): Promise<void> {
    return this._newFolder.create(name);
  }

  // the end

  private _onNameTyped(): void {
    // A typed name replaces a row chosen before. If the row stayed selected, _getSelectedFiles()
    // would still return it.
    this.oTableControl.removeSelections(true);
    if (this.getFilePickerMode() !== 'FileOnly') {
      const folder = this.oCurrentParentData ?? this._rootData;
      this._setConfirmationButtonEnabled(undefined, folder, true);
    }
  }

  /**
   * FileOnly mode follows isWanted alone. Otherwise a folder that allows documents enables the
   * button, unless a name is mandatory, the field is empty and isWanted isn't set. Without such a
   * folder isWanted decides again, except while a name is typed: then a mandatory name disables
   * the button, and an optional one leaves it as it is. A call with just false therefore disables
   * it in every mode.
   */
  _setConfirmationButtonEnabled(
    isWanted?: boolean,
    folder?: CloudFileInfo,
    isNameEntry?: boolean,
  ): void {
    const button = this.oConfirmationButton;
    const isMandatory = this.getFileNameMandatory();
    if (this.getFilePickerMode() === 'FileOnly') {
      button?.setEnabled(!!isWanted);
    } else if (folder?.getIsDocumentCreationAllowed()) {
      button?.setEnabled(!isMandatory || !!this.oFileNameControl?.getValue() || !!isWanted);
    } else if (!isNameEntry) {
      button?.setEnabled(!!isWanted);
    } else if (isMandatory) {
      button?.setEnabled(false);
    }
  }

  private async _confirm(): Promise<void> {
    if (this.getBusy()) {
      return; // a second press while the service is asked
    }
    const type = this.getMIMEType();
    let name = this.oFileNameControl.getValue();
    // "report" becomes "report.xlsx", and "report.xlsx" stays as it is. Names for other types are
    // left as typed.
    if (name && type === '.xlsx' && !name.includes(type)) {
      name += type;
    }
    // With neither a name nor a ticked row there is nothing to report, so the picker stays open;
    // FileOnly mode is let through.
    if (!name && this.getFilePickerMode() !== 'FileOnly' && this.oSelectedFiles.length === 0) {
      return;
    }
    // A result of an earlier confirmation would otherwise bring up the question again and end up
    // among the selected files.
    this.oReturnedDupFileInfo = undefined;
    if (this.getEnableDuplicateCheck() && name) {
      this.setBusy(true);
      try {
        this.oReturnedDupFileInfo = await this._findFile(name);
      } catch (error) {
        this._fail(error);
        // _fail() has ended the busy state, so the picker stays open for another try.
        return;
      }
      this.setBusy(false);
    }
    // The completed name goes back into the field, because _closeDialog() reads it from there.
    this.oFileNameControl.setValue(name);
    if (this.oReturnedDupFileInfo) {
      this._showOverwriteMessage(name);
    } else {
      this._closeDialog(false);
    }
  }

  private async _findFile(name: string): Promise<ShareItem | undefined> {
    const type = this.getMIMEType();
    // A type that isn't listed, such as ".docx", leaves the content type open, and then the first
    // item found counts as the duplicate.
    const contentType = Object.hasOwn(CONTENT_TYPES, type) ? CONTENT_TYPES[type] : '';
    const shareId = this.oSelectControl.getSelectedKey();
    const { value } = await this._checkForDuplicateFileAndFolder(
      name,
      shareId,
      'document',
      contentType,
      false,
    );
    return value.find((item) => !contentType || item.FileShareItemContentType === contentType);
  }

  /** The items of the shown folder that are called so, or begin so. */
  async _checkForDuplicateFileAndFolder(
    name: string,
    shareId: string,
    kind: 'document' | 'folder',
    contentType: string,
    isStart: boolean,
  ): Promise<{ value: ShareItem[] }> {
    const folderId = this.aVisibleLinks.at(-1)?.fileShareItemId ?? fileShares.ROOT;
    // A binding made for this query alone, so that its filter doesn't touch the rows of the table.
    const binding = this._getModel().bindContext(
      fileShares.getQueryPath(shareId, folderId),
      undefined,
      { $filter: fileShares.getFilter(name, kind, contentType, isStart) },
    );
    try {
      // The await matters: with a bare return, the finally block would destroy the binding while
      // the request is still running.
      return await binding.requestObject();
    } finally {
      binding.destroy();
    }
  }

  /**
   * The text of the application wins over the standard one. Nothing is closed here; the callback
   * does that and reports replaceExistingFile as true.
   */
  _showOverwriteMessage(name: string): Dialog {
    const text = this.getDuplicateMessage() || getText('CFP_MESSAGE_DUPLICATE', [name]);
    return messages.ask(this, text, () => this._closeDialog(true));
  }

  _warningMessageDialog(text: string): Dialog {
    return messages.warn(this, text);
  }

  /** Nothing has happened, and the user is told so. */
  _fail(error: unknown): void {
    // Lifts the busy state that _confirm() has set; without this, each further press would return
    // at once.
    this.setBusy(false);
    this._warningMessageDialog(error instanceof Error ? error.message : String(error));
  }

  _closeDialog(replaceExistingFile = false): void {
    // Listeners are called before the picker closes. At the root the map has no entry, so they get
    // a new record that holds only the id of the share.
    this.fireSelect({
      selectedFolder:
        this.oNavigationMap.get(this.aVisibleLinks.at(-1)?.fileShareItemId ?? '') ??
        new CloudFileInfo({ fileShareId: this.oSelectControl.getSelectedKey() }),
      selectedFileName: this.oFileNameControl.getValue(),
      replaceExistingFile,
      selectedFiles: this._getSelectedFiles(replaceExistingFile),
    });
    this._end();
  }

  /**
   * Takes the first source that applies: the selected row of the table, then the existing file
   * that is to be replaced, then the ticked rows. The result is empty if none applies, as in an
   * export under a new name.
   */
  private _getSelectedFiles(isReplacing: boolean): CloudFileInfo[] {
    const row = this.oTableControl.getSelectedItem() as ColumnListItem | null;
    if (row) {
      return [this._createSelectionParameter(row)];
    }
    return isReplacing && this.oReturnedDupFileInfo
      ? [this._createFileParameters(this.oReturnedDupFileInfo)]
      : this.oSelectedFiles.map((each) => this._createSelectionParameter(each));
  }

  _createSelectionParameter(row?: ColumnListItem, context?: Context): CloudFileInfo {
    // A given context wins over that of the row. With neither, every property reads as undefined.
    const source = context ?? row?.getBindingContext();
    return fileShares.createRecord((property) => source?.getProperty(property));
  }

  /**
   * Reads from the plain object of a query's answer, since a duplicate found by _findFile() has no
   * row or context.
   */
  _createFileParameters(item: ShareItem): CloudFileInfo {
    return fileShares.createRecord((property) => item[property], true);
  }

  private _cancel(): void {
    this.fireCancel();
    this._end();
  }

  /** A picker is used once. Listeners may still read it. */
  private _end(): void {
    this.close();
    // The timeout lets the running handlers finish first, among them the press of the button that
    // led here.
    setTimeout(() => this.destroy(), 0);
  }
}
export default CloudFilePicker;
