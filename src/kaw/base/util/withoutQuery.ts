/** The URL as logs and messages may show it: a query can hold tokens. */
function withoutQuery(url: string): string {
  return url.replace(/[?#].*/s, '');
}

export default withoutQuery;
