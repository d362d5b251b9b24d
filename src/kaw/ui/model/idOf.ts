/** By which a record is known when it comes again; OData services give theirs an address. */
function idOf(record: unknown): unknown {
  const { id, ID, Id, __metadata, '@odata.id': address } = Object(record);
  return id ?? ID ?? Id ?? __metadata?.uri ?? address ?? undefined;
}

export default idOf;
