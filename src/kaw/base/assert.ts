/**
 * Writes a failed console assertion when the condition is false. It never throws, so the operation
 * goes on; a message that is costly to build is given as a function and built only on failure.
 */
function assert(condition: unknown, message: string | (() => string)): void {
  if (!condition) {
    console.assert(false, typeof message === 'function' ? message() : message);
  }
}

export default assert;
