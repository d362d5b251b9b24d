/** Throws for an answer with an error status. */
function assertSuccess(answer: Pick<Response, 'ok' | 'status' | 'statusText'>, url: string): void {
  if (!answer.ok) {
    // a query may hold what must not get into a log
    const file = url.replace(/[?#].*/, '');
    throw new Error(`${file} could not be loaded: ${answer.statusText || answer.status}`);
  }
}

export default assertSuccess;
