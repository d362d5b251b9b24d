/** Whether the server says that there is no such entity, or none any more. */
function isNotFound(error: { status?: number }): boolean {
  return error.status === 404 || error.status === 410;
}
export default isNotFound;
