/** What is known of an article, whichever way it is shown. */
const text = { type: 'string', defaultValue: null };
const uri = { type: 'kaw.ui.core.URI', defaultValue: null };

const articleProperties = {
  title: text,
  image: uri,
  /** Where the whole article is. */
  link: uri,
  /** The name of the feed. */
  source: text,
  publicationDate: { type: 'object', defaultValue: null },
};

export default articleProperties;
