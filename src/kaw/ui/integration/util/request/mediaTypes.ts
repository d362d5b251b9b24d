/** Tests of a Content-Type header, whatever its parameters and letter case. */
const mediaTypes = {
  isJson: (contentType: string | null) =>
    /^\s*((application|text)\/json|[^;]+\+json)\s*(;|$)/i.test(contentType ?? ''),

  isXml: (contentType: string | null) =>
    /^\s*((application|text)\/xml|[^;]+\+xml)\s*(;|$)/i.test(contentType ?? ''),
};

export default mediaTypes;
