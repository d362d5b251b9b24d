import { vi } from 'vitest';

/**
 * All mocks that the test runner has made in this thread. It keeps them for good, and with each one the document and
 * the modules of its test file, some 30 MB a file. So a thread ran out of memory after a hundred files.
 */
export const mocks = findMocks();

/** The runner has no name for this set outside, so a new mock shows which one it is. */
function findMocks(): Set<unknown> {
  const { add } = Set.prototype;
  const sets: Set<unknown>[] = [];
  Set.prototype.add = function (value) {
    sets.push(this);
    return add.call(this, value);
  };
  const mock = vi.fn();
  Set.prototype.add = add;

  const found = sets.find((set) => set.has(mock));
  if (!found) {
    throw new Error(
      'The test runner no longer keeps its mocks in a set: mocks.ts can go, or needs another way.',
    );
  }
  return found;
}
