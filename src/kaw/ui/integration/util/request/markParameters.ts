import markSteps from './markSteps.ts';

/**
 * In "{{parameters.kind}}.json" the data of an opener picks a file, as a binding does in "{kind}.json". `given` names the
 * parameters that hold data: the default of any other is the author's.
 */
function markParameters(address: unknown, written: string, given: ReadonlySet<string>): unknown {
  const bound = written.replace(/\{\{parameters\.([^{}.]+)[^{}]*\}\}/g, (placeholder, name) =>
    given.has(name) ? '{kind}' : placeholder,
  );
  return markSteps(address, bound);
}

export default markParameters;
