/*
 * Drives the file picker against a simulated file share service and checks what it lists, asks and
 * reports. The helper show sets up the service, opens the picker and returns actions that each
 * flush the platform, so that a test can look at the result right after awaiting one. Entries
 * pushed to failures make the service refuse requests, and entries reflects the folders that have
 * been made. Two tests press without a flush in between, or hold the answers back, to catch the
 * picker while it is still waiting.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import { CloudFilePicker } from '../../../../../src/kaw/suite/ui/commons/CloudFilePicker.ts';
import {
  createFileShares,
  type Entry,
  METADATA,
  ROOT,
} from '../../../../support/fileShareService.ts';
import { key, press, type } from '../../../../support/gestures.ts';
import { ODataService } from '../../../../support/ODataService.ts';
import { platform } from '../../../../support/platform.ts';

const EXCEL = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

/**
 * The parent field holds the id of a folder, not its name, so the last two entries lie in O'Brien.
 * The quotes in that folder's id and name have to survive both the requests and the display.
 */
const ENTRIES: Entry[] = [
  { id: "a'1", name: "O'Brien", parent: 'Root', kind: 'folder' },
  { id: 'b', name: 'Archive', parent: 'Root', kind: 'folder', isLocked: true },
  { id: 'c', name: 'plan.xlsx', parent: "a'1", type: EXCEL, size: '1,234,567' },
  { id: 'd', name: 'Deep', parent: "a'1", kind: 'folder' },
];

/**
 * Copies the entries, because the service adds to its list when a folder is made and the tests
 * share ENTRIES. The service and its metadata must be in place before open, which starts the
 * requests.
 */
async function show(settings: object = {}, entries = ENTRIES) {
  const shares = createFileShares(entries.map((entry) => ({ ...entry })));
  new ODataService(ROOT, shares.respond);
  platform.network.answer(`${ROOT}$metadata`, { body: METADATA });
  // The fixed id lets tests reach inner parts such as picker-newFolder through the document. A
  // setting given by the test wins over the service address set here.
  const picker = new CloudFilePicker('picker', { serviceUrl: ROOT, ...settings });
  onTestFinished(() => picker.destroy());
  const selected = vi.fn();
  picker.attachSelect((event) => selected(event.getParameters()));
  picker.open();
  await platform.flush();

  const rows = () => picker.oTableControl.getItems();
  const names = () =>
    rows().map((row) => row.getBindingContext()?.getProperty('FileShareItemName'));
  const choose = async (name: string) => {
    // The name must be among the rows now shown: for another one indexOf gives -1 and the picker
    // is handed no row. With equal names the first row is taken.
    picker.oTableControl.fireItemPress({ listItem: rows()[names().indexOf(name)] });
    await platform.flush();
  };
  const goBack = async (position: number) => {
    picker.oBreadcrumbLinkControl.getLinks()[position].firePress();
    await platform.flush();
  };
  const confirm = async () => {
    picker.oConfirmationButton.firePress();
    await platform.flush();
  };
  return { ...shares, picker, selected, names, choose, goBack, confirm };
}

/**
 * Looks the button up at the time of the call, since the dialog appears in the middle of a test.
 * Index 0 is the button that agrees to the replacement.
 */
const messageButton = (index: number) =>
  document.querySelectorAll<HTMLElement>('[role=alertdialog] button')[index];

it('leads into folders and back', async () => {
  const { picker, names, choose, goBack } = await show();
  const way = () => picker.oBreadcrumbLinkControl;
  expect([names(), way().getCurrentLocationText()]).toEqual([["O'Brien", 'Archive'], 'Team']);
  await choose("O'Brien");
  expect(names()).toEqual(['plan.xlsx', 'Deep']);
  expect(picker.oTableControl.getItems()[0].getDomRef()!.textContent).toContain('1.2 MB');
  await choose('Deep');
  // The links name the folders above the current one, which is itself the current location text.
  // Position 0 is therefore the share and position 1 is O'Brien.
  expect([
    names(),
    way()
      .getLinks()
      .map((link) => link.getText()),
  ]).toEqual([[], ['Team', "O'Brien"]]);
  await goBack(1);
  // Going back drops the folders below the target from the map: Deep is gone and the id of O'Brien
  // remains. At the share itself there is no parent at all.
  expect([names(), [...picker.oNavigationMap.keys()]]).toEqual([['plan.xlsx', 'Deep'], ["a'1"]]);
  await goBack(0);
  expect([names(), picker.oCurrentParentData]).toEqual([["O'Brien", 'Archive'], undefined]);
  await choose('Archive');
  // Archive is locked, so nothing may be stored there and the picker cannot be confirmed.
  expect(picker.oConfirmationButton.getEnabled()).toBe(false);
});

// Text in braces is binding syntax for a control. The name of the file even contains a property
// that the rows really have, so a name treated as a binding would come out replaced or empty
// instead of as written.
it('leaves names with braces as they are, on the way, in questions and in what it reports', async () => {
  const entries: Entry[] = [
    { id: 'a', name: '{0f8fad5b}', parent: 'Root', kind: 'folder' },
    { id: 'b', name: 'Deep', parent: 'a', kind: 'folder' },
    { id: 'c', name: '{FileShareItemName}.txt', parent: 'b' },
  ];
  const { picker, selected, choose, confirm } = await show({ enableDuplicateCheck: true }, entries);
  await choose('{0f8fad5b}');
  await choose('Deep');
  expect(picker.oBreadcrumbLinkControl.getDomRef()!.textContent).toContain('{0f8fad5b}');
  picker.oFileNameControl.setValue('{FileShareItemName}.txt');
  await confirm();
  expect(document.querySelector('[role=alertdialog]')!.textContent).toContain(
    '{FileShareItemName}.txt',
  );
  messageButton(0).click();
  await platform.flush();
  const [{ selectedFiles }] = selected.mock.calls[0];
  expect(selectedFiles[0].getFileShareItemName()).toBe('{FileShareItemName}.txt');
});

it('shows all items of a large folder when asked for more', async () => {
  const files = Array.from({ length: 250 }, (_, index) => `${index}.txt`);
  const { picker } = await show(
    {},
    files.map((name) => ({ id: name, name, parent: 'Root' })),
  );
  const shown = () => picker.oTableControl.getItems().map((row) => row.getDomRef()!.textContent);
  const nameFolder = () => document.getElementById('picker-newFolder')!.click();
  // Opens the row for a new folder before more files are fetched. The rows are then compared as a
  // whole, so that extra row must be gone and must not shift which files are fetched next.
  nameFolder();
  await platform.flush();
  press('picker-table-trigger');
  await platform.flush();
  expect(shown()).toEqual(files.slice(0, 200));

  // while the files are on their way
  picker.oTableControl.attachEventOnce('updateStarted', () => queueMicrotask(nameFolder));
  press('picker-table-trigger');
  await platform.flush();
  // The 250 names differ and are compared in order, so a file that is skipped or fetched twice at
  // a page border makes this fail.
  expect(shown()).toEqual(files);
});

it('sorts by the column whose header is pressed, folders first', async () => {
  // Ape would come before Archive in a plain sort by name, and the files are handed over ahead of
  // the folders. The expected order thus needs the folder rule as well as the name.
  const files = ['Zebra', 'Ape'].map((name) => ({ id: name, name, parent: 'Root' }));
  const { picker, names } = await show({}, [...files, ...ENTRIES]);
  press(picker.oTableControl.getColumns()[0].getHeader()!.getId());
  await platform.flush();
  expect(names()).toEqual(['Archive', "O'Brien", 'Ape', 'Zebra']);
});

it('tells a folder that cannot be read from an empty one', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { picker, names, choose, goBack, failures } = await show();
  const text = () => picker.oTableControl.getDomRef('nodata-text')?.textContent;
  // Makes reading Archive fail while other folders still answer. Both lists have no rows, so the
  // text in the table is what tells the failure from the truly empty folder Deep.
  failures.push("FileShareItem='b'");
  await choose('Archive');
  expect([names(), text()]).toEqual([[], expect.stringContaining('The disk is full')]);
  await goBack(0);
  await choose("O'Brien");
  await choose('Deep');
  expect([names(), text()]).toEqual([[], 'No data']);
});

it('calls no folder empty before the service has named its shares', async () => {
  const { respond } = createFileShares(ENTRIES);
  let answer = () => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  // Holds each answer of the service until the test calls answer, whereas the metadata arrives at
  // once. The helper show is of no use here, as the waiting state has to be seen before any data
  // is there.
  new ODataService(ROOT, async (request) => {
    await answered;
    return respond(request);
  });
  platform.network.answer(`${ROOT}$metadata`, { body: METADATA });
  const picker = new CloudFilePicker({ serviceUrl: ROOT });
  onTestFinished(() => picker.destroy());
  picker.open();
  const isWaiting = () =>
    picker.oTableControl.getDomRef()?.classList.contains('kawMListWaiting') ?? false;
  // Polls because the table is rendered at some later moment; until then it has no element and
  // counts as not waiting.
  await expect.poll(isWaiting).toBe(true);
  answer();
  await platform.flush();
  expect([isWaiting(), picker.oTableControl.getItems().length]).toEqual([false, 2]);
});

it('shows what kind of file a name hides that turns itself around', async () => {
  // The character U+202E reverses the direction of what follows, so this program would be
  // displayed as if its name ended in "exe.jpg". The picker drops the character from what it
  // shows, while the data behind the row keeps it, which is why names()[0] still finds the row.
  const entries: Entry[] = [{ id: 'e', name: 'holiday\u202egpj.exe', parent: 'Root' }];
  const { picker, names, choose } = await show({ filePickerType: 'Upload' }, entries);
  expect(picker.oTableControl.getItems()[0].getDomRef()!.textContent).toBe('holidaygpj.exe');
  await choose(names()[0]);
  expect(picker.oFileNameControl.getValue()).toBe('holidaygpj.exe');
});

it('asks before it replaces a file, and reports the name that it has checked', async () => {
  const { picker, selected, choose, confirm } = await show({
    enableDuplicateCheck: true,
    MIMEType: '.xlsx',
  });
  await choose("O'Brien");
  // The typed name has no extension. The picker adds .xlsx before it looks for duplicates;
  // checking "plan" as typed would find nothing and replace the file without a question.
  picker.oFileNameControl.setValue('plan');
  await confirm();
  expect(selected).not.toHaveBeenCalled();
  messageButton(0).click();
  await platform.flush();
  const [{ selectedFiles, selectedFolder, ...others }] = selected.mock.calls[0];
  expect(others).toMatchObject({ selectedFileName: 'plan.xlsx', replaceExistingFile: true });
  expect([selectedFiles[0].getFileShareItemId(), selectedFolder.getFileShareItemId()]).toEqual([
    'c',
    "a'1",
  ]);
});

it('stays open when the service cannot tell whether a file is there', async () => {
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { picker, selected, confirm, failures } = await show({ enableDuplicateCheck: true });
  // Fails the duplicate check itself. Without an answer the picker may neither report a selection
  // nor close, and it must give up its busy state so that the user can try again.
  failures.push('/_Query');
  picker.oFileNameControl.setValue('plan');
  await confirm();
  expect(document.querySelector('[role=alertdialog]')!.textContent).toContain('The disk is full');
  expect([selected.mock.calls.length, picker.isOpen(), picker.getBusy()]).toEqual([0, true, false]);
  expect(error).toHaveBeenCalled();
});

it('makes a folder and opens it', async () => {
  const { picker, entries, choose, selected, confirm } = await show();
  await choose("O'Brien");
  // Selects plan.xlsx before the folder is made. The picker then moves into the new folder, and
  // the old selection must not turn up among the reported files.
  picker.oTableControl.setSelectedItem(picker.oTableControl.getItems()[0]);
  await picker._makeNewFolderEntry('New');
  await platform.flush();
  expect(entries.at(-1)).toMatchObject({ name: 'New', parent: "a'1" });
  expect(picker.oBreadcrumbLinkControl.getCurrentLocationText()).toBe('New');
  picker.oFileNameControl.setValue('x');
  await confirm();
  expect(selected.mock.calls[0][0].selectedFiles).toEqual([]);
});

it('asks for the name of a folder where the user types', async () => {
  const { picker } = await show();
  picker.getDomRef('newFolder')!.click();
  await platform.flush();
  const row = picker.oNewFolderColumnListItem!.getDomRef()!;
  expect(row.querySelector('input')).toBe(document.activeElement);
});

it('makes one folder and asks one question for two fast presses', async () => {
  const { picker, entries, choose, confirm } = await show({ enableDuplicateCheck: true });
  await choose("O'Brien");
  document.getElementById('picker-newFolder')!.click();
  await platform.flush();
  const field = picker.oNewFolderColumnListItem!.getDomRef()!.querySelector('input')!;
  field.focus();
  type('New');
  // The second key arrives before anything is flushed, so the first request is still on its way.
  // One entry named New proves that the second press was ignored.
  key('ENTER', field);
  key('ENTER', field);
  await platform.flush();
  expect(entries.filter(({ name }) => name === 'New')).toHaveLength(1);

  // The picker has moved into the new folder, so the link at position 1 leads back to O'Brien,
  // where plan.xlsx exists and raises the question.
  picker.oBreadcrumbLinkControl.getLinks()[1].firePress();
  await platform.flush();
  picker.oFileNameControl.setValue('plan.xlsx');
  // Presses once through the document and once through confirm, again with no flush between them.
  press(picker.oConfirmationButton);
  await confirm();
  expect(document.querySelectorAll('[role=alertdialog]')).toHaveLength(1);
});

it('lets files be ticked, but no folders, and forgets them in another share', async () => {
  const { picker, choose } = await show({ filePickerType: 'Upload', selectionMode: 'MultiSelect' });
  await choose("O'Brien");
  const ticks = picker.oTableControl.getDomRef()!.querySelectorAll<HTMLElement>('[role=checkbox]');
  // O'Brien holds one file and one folder, so a single checkbox means that the folder has none.
  expect(ticks).toHaveLength(1);
  ticks[0].click();
  expect(picker.oSelectedFiles).toHaveLength(1);
  picker.oSelectControl.fireChange();
  await platform.flush();
  expect(picker.oSelectedFiles).toEqual([]);
});

it('tells of a folder that could not be made', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { picker, names, choose, failures } = await show();
  await choose("O'Brien");
  failures.push('POST');
  await picker._makeNewFolderEntry('New');
  await platform.flush();
  expect(document.querySelector('[role=alertdialog]')!.textContent).toContain('"New"');
  // After the failure the list is as before, without a leftover row for the folder, and the picker
  // can be used again.
  expect([names(), picker.getBusy()]).toEqual([['plan.xlsx', 'Deep'], false]);
});

it('is canceled by the escape key', async () => {
  const { picker } = await show();
  const canceled = vi.fn();
  picker.attachCancel(canceled);
  picker.getEscapeHandler()!({ reject: vi.fn(), resolve: vi.fn() });
  await platform.flush();
  // Canceling destroys the picker, so the cleanup in show calls destroy a second time here.
  expect([canceled.mock.calls.length, picker.bIsDestroyed]).toEqual([1, true]);
});
