import { expect, it, onTestFinished, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import { CloudFilePicker } from '../../../../../src/kaw/suite/ui/commons/CloudFilePicker.ts';
import { type Entry, startFileShares } from '../../../../support/fileShareService.ts';
import { platform } from '../../../../support/platform.ts';

const EXCEL = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

const ENTRIES: Entry[] = [
  { id: "a'1", name: "O'Brien", parent: 'Root', kind: 'folder' },
  { id: 'b', name: 'Archive', parent: 'Root', kind: 'folder', isLocked: true },
  { id: 'c', name: 'plan.xlsx', parent: "a'1", type: EXCEL, size: '1,234,567' },
  { id: 'd', name: 'Deep', parent: "a'1", kind: 'folder' },
];

async function show(settings: object = {}) {
  const shares = startFileShares(ENTRIES.map((entry) => ({ ...entry })));
  const picker = new CloudFilePicker({ serviceUrl: shares.url, ...settings });
  onTestFinished(() => picker.destroy());
  const selected = vi.fn();
  picker.attachSelect((event) => selected(event.getParameters()));
  picker.open();
  await platform.flush();

  const rows = () => picker.oTableControl.getItems();
  const names = () =>
    rows().map((row) => row.getBindingContext()?.getProperty('FileShareItemName'));
  const press = async (name: string) => {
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
  return { ...shares, picker, selected, names, press, goBack, confirm };
}

const messageButton = (index: number) =>
  document.querySelectorAll<HTMLElement>('[role=alertdialog] button')[index];

it('leads into folders and back', async () => {
  const { picker, names, press, goBack } = await show();
  const way = () => picker.oBreadcrumbLinkControl;
  expect([names(), way().getCurrentLocationText()]).toEqual([["O'Brien", 'Archive'], 'Team']);
  await press("O'Brien");
  expect(names()).toEqual(['plan.xlsx', 'Deep']);
  expect(picker.oTableControl.getItems()[0].getDomRef()!.textContent).toContain('1.2 MB');
  await press('Deep');
  expect([
    names(),
    way()
      .getLinks()
      .map((link) => link.getText()),
  ]).toEqual([[], ['Team', "O'Brien"]]);
  await goBack(1);
  expect([names(), [...picker.oNavigationMap.keys()]]).toEqual([['plan.xlsx', 'Deep'], ["a'1"]]);
  await goBack(0);
  expect([names(), picker.oCurrentParentData]).toEqual([["O'Brien", 'Archive'], undefined]);
  await press('Archive');
  expect(picker.oConfirmationButton.getEnabled()).toBe(false);
});

it('asks before it replaces a file, and reports the name that it has checked', async () => {
  const { picker, selected, press, confirm } = await show({
    enableDuplicateCheck: true,
    MIMEType: '.xlsx',
  });
  await press("O'Brien");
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
  failures.push('/_Query');
  picker.oFileNameControl.setValue('plan');
  await confirm();
  expect(document.querySelector('[role=alertdialog]')!.textContent).toContain('The disk is full');
  expect([selected.mock.calls.length, picker.isOpen(), picker.getBusy()]).toEqual([0, true, false]);
  expect(error).toHaveBeenCalled();
});

it('makes a folder and opens it', async () => {
  const { picker, entries, press, selected, confirm } = await show();
  await press("O'Brien");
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

it('lets files be ticked, but no folders, and forgets them in another share', async () => {
  const { picker, press } = await show({ filePickerType: 'Upload', selectionMode: 'MultiSelect' });
  await press("O'Brien");
  const ticks = picker.oTableControl.getDomRef()!.querySelectorAll<HTMLElement>('[role=checkbox]');
  expect(ticks).toHaveLength(1);
  ticks[0].click();
  expect(picker.oSelectedFiles).toHaveLength(1);
  picker.oSelectControl.fireChange();
  await platform.flush();
  expect(picker.oSelectedFiles).toEqual([]);
});

it('tells of a folder that could not be made', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { picker, names, press, failures } = await show();
  await press("O'Brien");
  failures.push('POST');
  await picker._makeNewFolderEntry('New');
  await platform.flush();
  expect(document.querySelector('[role=alertdialog]')!.textContent).toContain('"New"');
  expect([names(), picker.getBusy()]).toEqual([['plan.xlsx', 'Deep'], false]);
});

it('is canceled by the escape key', async () => {
  const { picker } = await show();
  const canceled = vi.fn();
  picker.attachCancel(canceled);
  picker.getEscapeHandler()!({ reject: vi.fn(), resolve: vi.fn() });
  await platform.flush();
  expect([canceled.mock.calls.length, picker.bIsDestroyed]).toEqual([1, true]);
});
