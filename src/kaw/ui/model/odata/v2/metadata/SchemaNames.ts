/** An alias: what stands before the only dot of a name. */
const SHORT_NAME = /(^|[/@(\s])([^./@()\s]+)(?=\.[^./()\s]+(?:[/)\s]|$))/g;

/** A document may name its namespaces by short aliases; everybody else sees the full names. */
export class SchemaNames {
  private readonly aliases = new Map<string, string>();

  constructor(root: Element) {
    for (const element of Array.from(root.querySelectorAll('*'))) {
      const alias = element.getAttribute('Alias');
      const namespace = element.getAttribute('Namespace');
      if (alias && namespace) {
        this.aliases.set(alias, namespace);
      }
    }
  }

  /** All names in the text, which may be a path or several names. */
  expand(text: string): string {
    return this.aliases.size
      ? text.replace(
          SHORT_NAME,
          (_all, before, alias) => before + (this.aliases.get(alias) ?? alias),
        )
      : text;
  }

  /** The name under which others find an annotation. */
  termOf(annotation: Element): string {
    const qualifier = annotation.getAttribute('Qualifier');
    const term = this.expand(annotation.getAttribute('Term') ?? '');
    return qualifier ? `${term}#${qualifier}` : term;
  }
}
export default SchemaNames;
