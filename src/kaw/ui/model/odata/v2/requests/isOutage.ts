import type { ErrorInfo } from './types.ts';

/** Whether the failure says nothing of the request itself: later it may succeed, and may even have done so. */
export default function isOutage({ statusCode = 0 }: ErrorInfo): boolean {
  return statusCode === 0 || statusCode >= 500;
}
