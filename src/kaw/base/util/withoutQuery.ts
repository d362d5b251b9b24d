/** A user and password, as "user:secret@". Web addresses need no two slashes before them. */
const LOGIN = /^(https?:[/\\]*|[^:/?#]*:?\/\/)[^/\\]*@/i;

/** The URL as logs and messages may show it: a query can hold tokens, and what precedes the host a login. */
function withoutQuery(url: string): string {
  return url.replace(/[?#].*/s, '').replace(LOGIN, '$1');
}

export default withoutQuery;
