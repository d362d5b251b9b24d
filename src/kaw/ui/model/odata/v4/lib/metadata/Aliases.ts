import elements from './elements.ts';

/** The short names that a document gives to namespaces, its own and those that it includes. */
export class Aliases {
  private readonly namespaces = new Map<string, string>();

  constructor(root: Element) {
    const named = [
      ...elements.below(root, 'Reference', 'Include'),
      ...elements.below(root, 'DataServices', 'Schema'),
      ...elements.below(root, 'DataServices', 'Schema', 'Using'),
    ];
    for (const element of named) {
      const alias = element.getAttribute('Alias');
      if (alias) {
        this.namespaces.set(alias, elements.attribute(element, 'Namespace'));
      }
    }
  }

  /** A qualified name, or a path with some, with whole namespaces. */
  resolve(path: string): string {
    return path.replace(/[^/@(),#\s]+/g, (name) => {
      const dot = name.lastIndexOf('.');
      const namespace = this.namespaces.get(name.slice(0, Math.max(dot, 0)));
      return namespace === undefined ? name : namespace + name.slice(dot);
    });
  }
}
export default Aliases;
