const functional = {
  /**
   * A function that repeats a step on its arguments until they pass the test, and answers what is made
   * of the last ones. It is a loop, so that no depth of it is too much.
   */
  tailrec<A extends unknown[], Result>(
    test: (...args: A) => boolean,
    finish: (...args: A) => Result,
    step: (...args: A) => A,
  ): (...args: A) => Result {
    return (...args) => {
      let current = args;
      while (!test(...current)) {
        current = step(...current);
      }
      return finish(...current);
    };
  },
};

export default functional;
