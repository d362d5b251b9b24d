let areWanted = true;

/**
 * Marks that keep the direction of writing in texts that are joined from data. Only what is shown has them:
 * an address, a key or what is sent holds the data as it is, else a service doesn't find it.
 */
const directionMarks = {
  areWanted: () => areWanted,

  /** What the call joins is not for readers. */
  leaveOut<Result>(join: () => Result): Result {
    const former = areWanted;
    areWanted = false;
    try {
      return join();
    } finally {
      areWanted = former;
    }
  },
};

export default directionMarks;
