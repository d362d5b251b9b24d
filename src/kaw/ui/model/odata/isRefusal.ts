/**
 * The error of a service is a record. A gateway before it may have a list, a text, or a mark beside one. A text such as
 * "00000" says that there is none. Its message or code may come before it.
 */
const JSON_ERROR =
  /^\s*\{\s*("(message|error\w+)"\s*:\s*("([^"\\]|\\.){0,999}"|\w+)\s*,\s*){0,9}"error"\s*:\s*(\[\s*)?(\{|"(?!(0*|[Ff]alse|[Nn]one)")|true\b)/;
const XML_ERROR = /^\s*(<\?xml[^>]*>\s*)?<(\w+:)?error[\s>]/;

/**
 * Whether an answer holds an error in place of what was asked for: some services refuse with the status of a
 * success. What was created is there all the same, and must not be sent again.
 */
function isRefusal(status: number, text: string): boolean {
  return status !== 201 && (JSON_ERROR.test(text) || XML_ERROR.test(text));
}

export default isRefusal;
