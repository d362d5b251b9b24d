const LIMIT = 1000;
const SEPARATOR = '\u2400';

/** Remembers the results of functions whose arguments are texts. */
const Cache = {
  /**
   * The function with a memory for the results that were asked for last. The last step, if there is one,
   * is taken anew each time.
   */
  func<Given extends unknown[], Result, Answer = Result>(
    work: (...given: Given) => Result,
    scope?: unknown,
    finish?: (result: Result) => Answer,
  ): (...given: Given) => Answer {
    const results = new Map<string, Result>();

    return (...given) => {
      const key = given.map(String).join(SEPARATOR);
      const isKnown = results.has(key);
      if (!isKnown && results.size >= LIMIT) {
        results.delete(results.keys().next().value!);
      }
      const result = isKnown ? results.get(key)! : work.apply(scope, given);

      // the map keeps the order in which they were used
      results.delete(key);
      results.set(key, result);
      return finish ? finish(result) : (result as unknown as Answer);
    };
  },
};

export default Cache;
