import LangManager from '../../../common/managers/LangManager.ts';

/**
 * What an operation of the chart throws: a text that says what has failed, and why. Without an error
 * there is no chart yet.
 */
function failure(key: string, error?: unknown): string {
  const reason =
    error === undefined ? LangManager.get('VIZ_CHART_VIZINSTANCE_NOT_CREATED') : textOf(error);
  return LangManager.get(key) + reason;
}

function textOf(error: unknown): string {
  return error instanceof Error ? error.message : String(error);
}

export default failure;
