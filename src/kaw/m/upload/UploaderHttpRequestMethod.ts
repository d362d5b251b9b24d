/** The methods by which a file can be sent. */
const UploaderHttpRequestMethod = { Post: 'POST', Put: 'PUT' } as const;

export default UploaderHttpRequestMethod;
