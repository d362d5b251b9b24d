/** Operations can have several overloads, which are told apart by their parameters. */

export interface Parameter {
  $Name: string;
  $Type?: string;
  $isCollection?: boolean;
}

export interface Overload {
  $kind: 'Action' | 'Function';
  $IsBound?: boolean;
  $Parameter?: Parameter[];
  $ReturnType?: { $Type: string; $isCollection?: boolean };
  $EntitySetPath?: string;
}

const operations = {
  isOperation(value: unknown): value is Overload[] {
    return Array.isArray(value) && /^(Action|Function)$/.test(value[0]?.$kind);
  },

  /** Those that can be called on one of the types; without types, those that are called on nothing. */
  fitting(overloads: Overload[], bindingTypes: string[] | null): Overload[] {
    return overloads.filter(({ $IsBound, $Parameter }) =>
      $IsBound ? bindingTypes?.includes($Parameter?.[0]?.$Type ?? '') : !bindingTypes,
    );
  },

  /**
   * The names under which an overload can be annotated, the most exact first; the last one stands for all
   * overloads. The suffix names a parameter or the result.
   */
  getTargets(name: string, overload: Overload | undefined, suffix = ''): string[] {
    if (!overload) {
      return [name + suffix];
    }
    const types = (overload.$Parameter ?? []).map(({ $Type, $isCollection }) =>
      $isCollection ? `Collection(${$Type})` : $Type,
    );
    const signatures = new Set([
      types.slice(0, overload.$IsBound ? 1 : 0).join(','),
      types.join(','),
    ]);
    return [...signatures].map((types) => `${name}(${types})${suffix}`).concat(name + suffix);
  },
};
export default operations;
