/** How the service of file shares names what it has. */
import { CloudFileInfo } from '../CloudFileInfo.ts';

export type ShareItem = Record<string, unknown>;

/** The service's name of each setting of a record. */
const PROPERTIES = {
  fileShareId: 'FileShare',
  fileShareItemId: 'FileShareItem',
  parentFileShareItemId: 'ParentFileShareItem',
  fileShareItemName: 'FileShareItemName',
  createdByUser: 'CreatedByUser',
  creationDateTime: 'CreationDateTime',
  lastChangedByUser: 'LastChangedByUser',
  lastChangeDateTime: 'LastChangeDateTime',
  fileShareItemContentType: 'FileShareItemContentType',
  fileShareItemContentSize: 'FileShareItemContentSize',
  fileShareItemContentLink: 'FileShareItemContentLink',
  fileShareItemHumanContentType: 'FileShareItemHumanContentType',
};

const CONTENT = { fileShareItemContent: 'FileShareItemContent' };
const KIND = 'FileShareItemKind';
const MAY_CREATE = 'isDocumentCreationAllowed';

const fileShares = {
  /** All that a record is read from. */
  PROPERTIES: [...Object.values(PROPERTIES), ...Object.values(CONTENT), KIND, MAY_CREATE],

  /** The id of every share's root. */
  ROOT: 'Root',

  getRootPath(shareId: string): string {
    return `/FileShares(${toKey(shareId)})/_Root`;
  },

  getQueryPath(shareId: string, folderId: string): string {
    return `/FileShareQuery(FileShare=${toKey(shareId)},FileShareItem=${toKey(folderId)})/_Query`;
  },

  /** Of items that are called so, or begin so. Without a content type, any will do. */
  getFilter(name: string, kind: string, contentType: string, isStart: boolean): string {
    return [
      isStart
        ? `startswith(FileShareItemName,${toLiteral(name)})`
        : `FileShareItemName eq ${toLiteral(name)}`,
      `${KIND} eq ${toLiteral(kind)}`,
      contentType && `FileShareItemContentType eq ${toLiteral(contentType)}`,
    ]
      .filter(Boolean)
      .join(' and ');
  },

  isFolder(read: (property: string) => unknown): boolean {
    return read(KIND) === 'folder';
  },

  /** The record of what lies in a share. Results of a query have neither contents nor rights. */
  createRecord(read: (property: string) => unknown, isResult = false): CloudFileInfo {
    const names = { ...PROPERTIES, ...(!isResult && CONTENT) };
    const texts = Object.entries(names).map(([setting, property]) => {
      const value = read(property) ?? undefined;
      // a name with braces would be read as a binding among the settings
      return [setting, value && CloudFileInfo.escapeSettingsValue(String(value))];
    });
    return new CloudFileInfo({
      ...Object.fromEntries(texts),
      isFolder: fileShares.isFolder(read),
      ...(!isResult && { isDocumentCreationAllowed: !!read(MAY_CREATE) }),
    });
  },
};

export default fileShares;

function toLiteral(text: string): string {
  return `'${text.replaceAll("'", "''")}'`;
}

function toKey(text: string): string {
  return encodeURIComponent(toLiteral(text));
}
