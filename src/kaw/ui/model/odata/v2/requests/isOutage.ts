import type { ErrorInfo } from './types.ts';

/**
 * Whether the failure says nothing of the request itself: later it may succeed, and may even have done so. Where a
 * user is to log in again, some servers say so in a page that comes as a success.
 */
export default function isOutage({ statusCode = 0 }: ErrorInfo): boolean {
  return statusCode < 400 || statusCode === 401 || statusCode >= 500;
}
