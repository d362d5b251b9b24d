/** What holds for the managed objects that are being created just now. */
import type { ManagedObject } from '../ManagedObject.ts';

export interface Preprocessors {
  /** Turns an id that was given into the one to use. */
  id?(this: ManagedObject, id: string): string;
  settings?(this: ManagedObject, settings: Record<string, unknown>): Record<string, unknown>;
}

const creation = {
  /** Id of the component to which new objects belong. */
  ownerId: undefined as string | undefined,
  preprocessors: {} as Preprocessors,

  runWithOwner<Result>(callback: () => Result, ownerId: string | undefined): Result {
    const outer = creation.ownerId;
    creation.ownerId = ownerId;
    try {
      return callback();
    } finally {
      creation.ownerId = outer;
    }
  },

  runWithPreprocessors<Result>(callback: () => Result, preprocessors: Preprocessors = {}): Result {
    const outer = creation.preprocessors;
    creation.preprocessors = preprocessors;
    try {
      return callback();
    } finally {
      creation.preprocessors = outer;
    }
  },
};
export default creation;
