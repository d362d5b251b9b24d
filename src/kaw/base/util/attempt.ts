import Log from '../Log.ts';

/**
 * Runs one of several actions that have nothing to do with each other. When it fails, the failure is
 * logged and the others get their turn. Answers whether it has succeeded.
 */
function attempt(action: () => void, message: string, component: string): boolean {
  try {
    action();
    return true;
  } catch (error) {
    Log.error(message, error, component);
    return false;
  }
}

export default attempt;
