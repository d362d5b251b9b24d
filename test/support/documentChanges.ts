const EVERYTHING = { subtree: true, childList: true, attributes: true, characterData: true };

/** What changes in the document while an action runs, and until its promise is settled. */
export async function documentChanges(action: () => unknown): Promise<MutationRecord[]> {
  const records: MutationRecord[] = [];
  const observer = new MutationObserver((list) => records.push(...list));
  observer.observe(document, EVERYTHING);
  await action();
  records.push(...observer.takeRecords());
  observer.disconnect();
  return records;
}
