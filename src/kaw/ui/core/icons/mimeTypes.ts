/** Icons for kinds of files. The first row that fits the MIME type counts. */
const iconNames: [mimeType: RegExp, iconName: string][] = [
  [/^image\//, 'document-image'],
  [/^video\//, 'document-video'],
  [/^audio\//, 'document-audio'],
  [/\/pdf$/, 'document-pdf'],
  [/spreadsheet|excel|\/csv$/, 'document-table'],
  [/presentation|powerpoint/, 'document-slides'],
  [/[/+-](zip|gzip|tar|compressed)$/, 'document-archive'],
  [/[/+](html|xml|json|javascript|css)$/, 'document-code'],
  [/^text\/|word|opendocument\.text|\/rtf$/, 'document-text'],
];

const mimeTypes = {
  getIconName(mimeType: string): string {
    // Parameters and case don't count: 'Text/CSV; charset=utf-8' becomes 'text/csv'. That gives
    // 'document-table', since the row with csv stands before the one for text.
    const type = mimeType.toLowerCase().split(';')[0]!.trim();
    // An empty or unknown type fits no row and gets the plain 'document'.
    return iconNames.find(([pattern]) => pattern.test(type))?.[1] ?? 'document';
  },
};

export default mimeTypes;
