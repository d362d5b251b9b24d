import Log from '../Log.ts';

/**
 * Runs one of several actions that have nothing to do with each other. When it fails, the failure is
 * logged and the others get their turn.
 */
function attempt(action: () => void, message: string, component: string): void {
  try {
    action();
  } catch (error) {
    Log.error(message, error, component);
  }
}

export default attempt;
