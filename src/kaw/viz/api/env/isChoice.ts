/** The arguments by which a language or a template is chosen. */
export type Choice = [id: string, done?: () => void, failed?: () => void];

/** Whether they are an id alone, or an id with one or two functions. */
function isChoice([id, ...callbacks]: readonly unknown[]): boolean {
  return (
    typeof id === 'string' &&
    callbacks.length <= 2 &&
    callbacks.every((callback) => typeof callback === 'function')
  );
}

export default isChoice;
