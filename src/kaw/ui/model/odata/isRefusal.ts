/** The error of a service is a record. A gateway before it may have a list, a text, or a mark beside one. */
const JSON_ERROR = /^\s*\{\s*"error"\s*:\s*\[?\s*(\{|"[^"]|true\b)/;
const XML_ERROR = /^\s*(<\?xml[^>]*>\s*)?<(\w+:)?error[\s>]/;

/**
 * Whether an answer holds an error in place of what was asked for: some services refuse with the status of a
 * success. What was created is there all the same, and must not be sent again.
 */
function isRefusal(status: number, text: string): boolean {
  return status !== 201 && (JSON_ERROR.test(text) || XML_ERROR.test(text));
}

export default isRefusal;
