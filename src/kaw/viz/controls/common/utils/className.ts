/**
 * Gives the instances of a class its dotted name, which also is the key of its kind in saved packages.
 * A derived class without a name of its own has its base's.
 */
function className(named: { prototype: object }, name: string): void {
  Object.defineProperty(named.prototype, '__className', {
    value: name,
    configurable: true,
    writable: true,
  });
}

export default className;
