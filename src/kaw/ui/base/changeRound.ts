/**
 * A change of data reaches many objects. What fails at one of them keeps the change from nobody else:
 * whoever has made it gets the first error at the end, when all have been told.
 */

import Log from '../../base/Log.ts';
import unfinishedWork from './unfinishedWork.ts';

interface Failure {
  /** Who has failed. */
  receiver: object;
  error: unknown;
}

/** What has failed in the round that is under way. */
let current: Failure[] | undefined;

const changeRound = {
  /** Runs what tells all objects. A round within another one is part of it. */
  run<Result>(tellAll: () => Result): Result {
    if (current) {
      return tellAll();
    }

    const failures: Failure[] = [];
    current = failures;
    let result: Result;
    try {
      result = tellAll();
    } finally {
      current = undefined;
      failures.slice(1).forEach(log);
    }
    if (failures.length > 0) {
      throw failures[0].error;
    }
    return result;
  },

  /**
   * Runs what one object, the receiver, does about the change. Outside a round, an error reaches the
   * caller at once.
   */
  attempt(receiver: object, takeOver: () => void): void {
    if (!current) {
      takeOver();
      return;
    }
    try {
      unfinishedWork.guard(takeOver);
    } catch (error) {
      current.push({ receiver, error });
    }
  },
};
export default changeRound;

function log({ receiver, error }: Failure): void {
  Log.error(`${receiver} could not take over a change`, error, 'kaw.ui.base.changeRound');
}
