/** A share of files as an OData V4 service, written from how such services describe themselves. */
import type { AnswerRecord } from '../../platform/Network.ts';
import type { ServiceRequest } from '../../tools/steady/answerBatch.ts';
import { inOrder } from './odataExpressions.ts';

/**
 * Entries form a tree by ids only: parent holds the id of the folder around the entry, and "Root"
 * stands for the top folder, which is itself no entry. Without a kind the entry is a document.
 */
export interface Entry {
  id: string;
  name: string;
  parent: string;
  kind?: 'folder';
  type?: string;
  size?: string;
  /** Nothing may be written into the folder. */
  isLocked?: true;
}

export const ROOT = 'https://files.example/';

/**
 * Both the metadata and the items are built from this list, so a name added here is declared and
 * is also present, as null, in each item.
 */
const TEXTS = [
  ...['FileShareItemName', 'FileShareItemKind', 'ParentFileShareItem', 'CreatedByUser'],
  ...['LastChangedByUser', 'FileShareItemContent', 'FileShareItemContentType'],
  ...['FileShareItemContentSize', 'FileShareItemContentLink', 'FileShareItemHumanContentType'],
];

export const METADATA = `<edmx:Edmx Version="4.0" xmlns:edmx="http://docs.oasis-open.org/odata/ns/edmx"><edmx:DataServices>
<Schema Namespace="files" xmlns="http://docs.oasis-open.org/odata/ns/edm">
<EntityType Name="Share"><Key><PropertyRef Name="FileShare"/></Key>
<Property Name="FileShare" Type="Edm.String" Nullable="false"/><Property Name="FileShareName" Type="Edm.String"/>
<NavigationProperty Name="_Root" Type="files.Item"/></EntityType>
<EntityType Name="Item"><Key><PropertyRef Name="FileShare"/><PropertyRef Name="FileShareItem"/></Key>
<Property Name="FileShare" Type="Edm.String" Nullable="false"/>
<Property Name="FileShareItem" Type="Edm.String" Nullable="false"/>
${TEXTS.map((name) => `<Property Name="${name}" Type="Edm.String"/>`).join('')}
<Property Name="CreationDateTime" Type="Edm.DateTimeOffset"/><Property Name="LastChangeDateTime" Type="Edm.DateTimeOffset"/>
<Property Name="isDocumentCreationAllowed" Type="Edm.Boolean"/>
<NavigationProperty Name="_Children" Type="Collection(files.Item)"/>
<NavigationProperty Name="_Query" Type="Collection(files.Item)"/></EntityType>
<EntityContainer Name="Container">
<EntitySet Name="FileShares" EntityType="files.Share"><NavigationPropertyBinding Path="_Root" Target="FileShareItems"/></EntitySet>
${['FileShareItems', 'FileShareQuery']
  .map(
    (name) => `<EntitySet Name="${name}" EntityType="files.Item">
<NavigationPropertyBinding Path="_Children" Target="FileShareItems"/>
<NavigationPropertyBinding Path="_Query" Target="FileShareItems"/></EntitySet>`,
  )
  .join('')}
</EntityContainer></Schema></edmx:DataServices></edmx:Edmx>`;

/** Answers the requests to the service. Parts of requests that fail can be added. */
export function createFileShares(entries: Entry[]) {
  // Each part is sought in the method and the decoded path, for example "POST FileShareItems". A
  // part is not used up by a failure: it goes on failing requests until it is taken out of the
  // array.
  const failures: string[] = [];
  // The nulls come first so that the known values after them win. What an entry does not provide,
  // such as the dates, stays null instead of missing.
  const toItem = ({ id, name, parent, kind, type = '', size = '', isLocked }: Entry) => ({
    ...Object.fromEntries(
      [...TEXTS, 'CreationDateTime', 'LastChangeDateTime'].map((text) => [text, null]),
    ),
    FileShare: 's#1',
    FileShareItem: id,
    FileShareItemName: name,
    ParentFileShareItem: parent,
    FileShareItemKind: kind ?? 'document',
    FileShareItemContentType: type,
    FileShareItemContentSize: size,
    isDocumentCreationAllowed: !isLocked,
  });
  const childrenOf = (parent: string) =>
    entries.filter((entry) => entry.parent === parent).map(toItem);

  // The order of the cases matters: failures go before everything, and what matches none of the
  // special cases is answered as a list of children.
  const respond = ({ method, url, body }: ServiceRequest): AnswerRecord => {
    // Decoded once here, so the patterns below can look for plain quotes, spaces and "#" instead
    // of their escapes.
    const path = decodeURIComponent(url);
    if (failures.some((part) => `${method} ${path}`.includes(part))) {
      return { status: 500, json: { error: { message: 'The disk is full' } } };
    }
    // The end of the pattern keeps longer paths, such as the one to _Root, out of this case.
    if (/^FileShares(\?|$)/.test(path)) {
      return { json: { value: [{ FileShare: 's#1', FileShareName: 'Team' }] } };
    }
    if (/^FileShares\('s#1'\)\/_Root(\?|$)/.test(path)) {
      return { json: toItem({ id: 'Root', name: 'Root', parent: '', kind: 'folder' }) };
    }
    // A quote within a key is doubled, so 'it''s' is matched as a whole and becomes it's. The
    // default carries quotes too, because the next line cuts off the first and last character.
    const [, quoted = "'Root'"] = /FileShareItem=('(?:[^']|'')*')/.exec(path) ?? [];
    const parent = quoted.slice(1, -1).replaceAll("''", "'");
    if (method === 'POST') {
      // With three entries the new folder gets the id "new3". Its parent comes from the key in the
      // address, not from the body.
      const made: Entry = {
        id: `new${entries.length}`,
        name: body.FileShareItemName,
        parent,
        kind: 'folder',
      };
      entries.push(made);
      return { status: 201, json: toItem(made) };
    }
    if (path.includes('/_Query')) {
      // At most one of the two groups is set, and that tells below whether the start of the name
      // or the whole name is compared.
      const [, isStart, eq] =
        /(?:startswith\(FileShareItemName,'((?:[^']|'')*)'\)|FileShareItemName eq '((?:[^']|'')*)')/.exec(
          path,
        ) ?? [];
      const wanted = (isStart ?? eq ?? '').replaceAll("''", "'");
      const value = childrenOf(parent).filter(({ FileShareItemName, FileShareItemKind }) => {
        const fits =
          isStart === undefined
            ? FileShareItemName === wanted
            : FileShareItemName.startsWith(wanted);
        // A kind passes if the filter names it anywhere, so a filter that names both kinds finds
        // folders and documents.
        return fits && path.includes(`FileShareItemKind eq '${FileShareItemKind}'`);
      });
      return { json: { value } };
    }
    // A missing option has to be undefined, not null or NaN, for the defaults to apply: without
    // $top the slice runs to the end.
    const [skip = 0, top = Infinity] = ['skip', 'top'].map((name) => {
      const [, count] = new RegExp(`[?&]\\$${name}=(\\d+)`).exec(path) ?? [];
      return count === undefined ? undefined : Number(count);
    });
    const [, order] = /[?&]\$orderby=([^&]*)/.exec(path) ?? [];
    const children = inOrder(childrenOf(parent), order);
    // The count is taken before paging. Of five children, $skip=2 and $top=2 give the third and
    // fourth, with a count of 5.
    return {
      json: { '@odata.count': children.length, value: children.slice(skip, skip + top) },
    };
  };
  // The array of entries is the caller's own, so folders made by POST show up in it, and changes
  // to it affect the next answer.
  return { respond, entries, failures };
}
