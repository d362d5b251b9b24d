/** Whether the object has no enumerable members, own or inherited. */
function isEmptyObject(object: object | null | undefined): boolean {
  for (const _name in object) {
    return false;
  }
  return true;
}

export default isEmptyObject;
