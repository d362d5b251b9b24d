import withoutQuery from './withoutQuery.ts';

/** A text of the platform as logs and messages may show it: it can quote URLs in full. */
function withoutQueries(text: string): string {
  return text.replace(/:\/\/\S+/g, withoutQuery);
}

export default withoutQueries;
