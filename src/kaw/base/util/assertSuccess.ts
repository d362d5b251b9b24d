/*
 * Turns failed answers, fetched either way, into one kind of error.
 */
import withoutQueries from './withoutQueries.ts';
import withoutQuery from './withoutQuery.ts';

/** Throws for an answer with an error status. */
function assertSuccess(answer: Pick<Response, 'ok' | 'status' | 'statusText'>, url: string): void {
  if (!answer.ok) {
    // HTTP/2 sends no status text, so a 404 then gives "404" as the reason.
    const reason = withoutQueries(String(answer.statusText || answer.status));
    throw new Error(`${withoutQuery(url)} could not be loaded: ${reason}`);
  }
}

export default assertSuccess;
