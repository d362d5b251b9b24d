/**
 * Turns an option name into a configuration key: kaw-ui-xx-future and kaw.ui.xx.future both give
 * kawUiXxFuture. Answers undefined for a name that gives no valid key.
 */
function _camelize(name: string): string | undefined {
  const key = name.replace(/[-.]([a-z0-9])/gi, (_separator, first: string) => first.toUpperCase());
  return /^[a-z][A-Za-z0-9]*$/.test(key) ? key : undefined;
}

export default _camelize;
