/*
 * Builds the table in which the file picker lists the children of a folder. The columns come from
 * COLUMNS and the rows from one template, whose cells stand in the same order. The table keeps no
 * state of its own: presses, ticks, sorting and the results of reading go straight to the picker.
 * In multiple selection a column of check boxes comes first, and the table's own selection mode is
 * off. The items are bound by a relative path, so they show nothing until the table has a folder
 * as its binding context.
 */
import { CheckBox } from '../../../../m/CheckBox.ts';
import { Column } from '../../../../m/Column.ts';
import { ColumnListItem } from '../../../../m/ColumnListItem.ts';
import { FlexItemData } from '../../../../m/FlexItemData.ts';
import { HBox } from '../../../../m/HBox.ts';
import { Link } from '../../../../m/Link.ts';
import { Table } from '../../../../m/Table.ts';
import { Text } from '../../../../m/Text.ts';
import { Toolbar } from '../../../../m/Toolbar.ts';
import { ToolbarSpacer } from '../../../../m/ToolbarSpacer.ts';
import { FileSizeFormat } from '../../../../ui/core/format/FileSizeFormat.ts';
import { Icon } from '../../../../ui/core/Icon.ts';
import IconPool from '../../../../ui/core/IconPool.ts';
import type { CloudFilePicker } from '../CloudFilePicker.ts';
import shownFileName from '../util/shownFileName.ts';
import withTexts from '../util/withTexts.ts';
import fileShares from './fileShares.ts';

/** A phone has no room for it. */
const minScreenWidth = 'Tablet';

/**
 * Each with the property by which it sorts. The name takes the room that the others leave; the last four
 * are those of files.
 */
const COLUMNS = [
  { text: 'CFP_COLUMN_NAME', property: 'FileShareItemName' },
  {
    text: 'CFP_COLUMN_TYPE',
    property: 'FileShareItemHumanContentType',
    width: '17%',
    minScreenWidth,
  },
  { text: 'CFP_COLUMN_CHANGED_BY', property: 'LastChangedByUser', width: '17%', minScreenWidth },
  { text: 'CFP_COLUMN_CHANGED_ON', property: 'LastChangeDateTime', width: '17%', minScreenWidth },
  { text: 'CFP_COLUMN_SIZE', property: 'FileShareItemContentSize', width: '5rem' },
];

/** So many items are shown, until the user asks for more. */
const PAGE = 100;

/**
 * Looked up by the name of a folder, and only if the folder is locked; see iconOf.
 */
const FOLDER_ICONS: Record<string, string> = {
  Recent: 'kaw-icon://history',
  Starred: 'kaw-icon://unfavorite',
};

/** Lists the items of a folder. */
function createTable(picker: CloudFilePicker): Table {
  const isMultiple = picker._isMultiSelect();
  // What is left after text and property, the widths, goes to the Column as its settings.
  const columns = COLUMNS.map(({ text, property, ...settings }) => {
    const column = new Column(settings);
    const header = withTexts(
      new Link({
        // The flag is true unless the column is already sorted ascending. Repeated presses thus
        // give true, then false, then true, provided the sorting sets the indicator.
        press: () => picker._fHandleSorting(column, column.getSortIndicator() !== 'Ascending'),
      }),
      { text },
    );
    // The property travels with the column as custom data, so that a handler given the column
    // alone can find out what to sort by.
    return column.setHeader(header).data('bindingProperty', property);
  });
  const headerToolbar = new Toolbar({
    visible: picker.getFilePickerType() === 'Export',
    content: [new ToolbarSpacer(), picker._newFolder.button],
  });

  return new Table(picker.getId('table'), {
    mode: isMultiple ? 'None' : 'SingleSelectMaster',
    growing: true,
    growingThreshold: PAGE,
    headerToolbar,
    columns: isMultiple ? [new Column({ width: '3rem' }), ...columns] : columns,
    itemPress: (event) => picker._onRowPress(event.getParameter('listItem') as ColumnListItem),
    updateStarted: () => picker._newFolder.setAwaitsItems(true),
    updateFinished: () => {
      // The flag set at the start of the update is taken back first, so _onTableUpdated already
      // runs without it.
      picker._newFolder.setAwaitsItems(false);
      picker._onTableUpdated();
    },
  }).bindItems({
    path: '_Children',
    parameters: { $select: fileShares.PROPERTIES.join(), $$operationMode: 'Server' },
    template: createRow(picker, isMultiple),
    templateShareable: false,
    events: { dataReceived: (event) => picker._onRead(event.getParameter('error')) },
  });
}

export default createTable;

function createRow(picker: CloudFilePicker, isMultiple: boolean): ColumnListItem {
  const name = new HBox({
    alignItems: 'Center',
    items: [
      new Icon({
        src: {
          parts: [
            'FileShareItemKind',
            'FileShareItemContentType',
            'isDocumentCreationAllowed',
            'FileShareItemName',
          ].map((path) => ({ path, targetType: 'any' })),
          // Only an explicit false locks a folder. Null or undefined, as when the right is not
          // known, becomes an empty text and leaves it unlocked.
          formatter: (kind: string, contentType: string, mayCreate: unknown, title: string) =>
            iconOf(picker, kind, contentType, mayCreate === false ? 'No' : '', title),
        },
        layoutData: new FlexItemData({ shrinkFactor: 0 }),
      }).addStyleClass('kawUiTinyMarginEnd'),
      new Text({ text: { path: 'FileShareItemName', formatter: shownFileName } }),
    ],
  });
  // In the order of COLUMNS: a column added or moved there needs the same change here.
  const cells = [
    name,
    new Text({ text: '{FileShareItemHumanContentType}' }),
    new Text({ text: '{LastChangedByUser}' }),
    new Text({ text: '{LastChangeDateTime}' }),
    new Text({
      text: {
        parts: ['FileShareItemKind', 'FileShareItemContentSize'].map((path) => ({
          path,
          targetType: 'any',
        })),
        formatter: sizeOf,
      },
    }),
  ];
  const tick = new CheckBox({
    visible: {
      path: 'FileShareItemKind',
      targetType: 'any',
      // A folder gets no check box, so _onTick is called for files alone.
      formatter: (kind: string) => kind !== 'folder',
    },
    select: (event) => {
      // The check box is itself a cell, so its parent is the row. Wrapping it in a layout would
      // break this.
      const row = event.getSource().getParent() as ColumnListItem;
      picker._onTick(row, !!event.getParameter('selected'));
    },
  });
  // The type Active lets a row be pressed even in multiple selection, where the table's mode is
  // None.
  return new ColumnListItem({ type: 'Active', cells: isMultiple ? [tick, ...cells] : cells });
}

/** A folder in which nothing may be written is locked, if somebody wants to write. */
function iconOf(
  picker: CloudFilePicker,
  kind: string,
  contentType: string,
  mayCreate: string,
  name: string,
): string {
  if (kind !== 'folder') {
    return IconPool.getIconForMimeType(contentType);
  }
  const isLocked = mayCreate === 'No';
  // The test for an own key keeps a folder called "constructor" from finding something inherited.
  // An unlocked folder called "Recent" gets the ordinary icon.
  if (isLocked && Object.hasOwn(FOLDER_ICONS, name)) {
    return FOLDER_ICONS[name];
  }
  // In an Upload picker a locked folder looks like any other, unless its name has an icon of its
  // own.
  return isLocked && picker.getFilePickerType() !== 'Upload'
    ? 'kaw-icon://locked'
    : 'kaw-icon://folder-full';
}

function sizeOf(kind: string, size: unknown): string {
  // The size can come as text with grouping commas: "1,500,000" becomes "1500000". Null and
  // undefined become an empty text.
  const digits = String(size ?? '').replaceAll(',', '');
  if (kind === 'folder' || digits === '' || digits === '0') {
    return '';
  }
  // Units go by thousands, not by 1024, with one decimal at most: 1500000 bytes are shown as 1.5
  // MB in English.
  const format = { binaryFilesize: false, maxFractionDigits: 1, maxIntegerDigits: 3 };
  return FileSizeFormat.getInstance(format).format(digits);
}
