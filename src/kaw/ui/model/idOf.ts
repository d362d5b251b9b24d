/**
 * By which a record is known when it comes again; OData services give theirs an address. A number counts as its text:
 * what comes from a cache or from another version of the service may have the one in place of the other.
 */
function idOf(record: unknown): unknown {
  const { id, ID, Id, __metadata, '@odata.id': address } = Object(record);
  const found = id ?? ID ?? Id ?? __metadata?.uri ?? address ?? undefined;
  return typeof found === 'number' ? String(found) : found;
}

export default idOf;
