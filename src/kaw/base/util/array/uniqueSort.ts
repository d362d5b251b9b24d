/** Sorts the list in place, removes repeated elements and answers it. */
function uniqueSort<T>(list: T[]): T[] {
  list.sort();
  const unique = new Set(list);
  list.splice(0, list.length, ...unique);
  return list;
}

export default uniqueSort;
