/**
 * Does the work on what others have written or saved. Where the engine stumbles over it, the error says what is
 * damaged, and keeps the stumble as its cause. What was refused on purpose is thrown as it is.
 */
function nameDamaged<Result>(subject: string, work: () => Result): Result {
  try {
    return work();
  } catch (cause) {
    if (cause instanceof TypeError || cause instanceof RangeError) {
      throw new Error(`${subject} is damaged`, { cause });
    }
    throw cause;
  }
}

export default nameDamaged;
