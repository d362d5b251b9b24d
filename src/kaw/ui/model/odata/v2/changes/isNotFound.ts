import type { ErrorInfo } from '../requests/types.ts';

/** Whether the server says that there is no such entity, or none any more. */
function isNotFound({ statusCode }: Partial<ErrorInfo>): boolean {
  return Number(statusCode) === 404 || Number(statusCode) === 410;
}
export default isNotFound;
