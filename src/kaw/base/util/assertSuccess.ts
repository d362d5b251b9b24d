import withoutQuery from './withoutQuery.ts';

/** Throws for an answer with an error status. */
function assertSuccess(answer: Pick<Response, 'ok' | 'status' | 'statusText'>, url: string): void {
  if (!answer.ok) {
    throw new Error(
      `${withoutQuery(url)} could not be loaded: ${answer.statusText || answer.status}`,
    );
  }
}

export default assertSuccess;
