/** Counts what is read for each path apart from its list, and tells when all of that has arrived. */
export class DataRequests {
  readonly mPath2DataRequestedCount = new Map<string, number>();
  readonly mPath2DataReceivedError = new Map<string, Error>();

  /** Answers whether it is the first for the path. */
  begin(path: string): boolean {
    const count = this.mPath2DataRequestedCount.get(path) ?? 0;
    this.mPath2DataRequestedCount.set(path, count + 1);
    return count === 0;
  }

  /** Answers whether it was the last for the path, then with the first error among all. */
  end(error: Error | undefined, path: string): { error?: Error } | undefined {
    const count = this.mPath2DataRequestedCount.get(path);
    if (!count) {
      throw new Error('Received more data than requested');
    }
    if (error && !this.mPath2DataReceivedError.has(path)) {
      this.mPath2DataReceivedError.set(path, error);
    }
    if (count > 1) {
      this.mPath2DataRequestedCount.set(path, count - 1);
      return undefined;
    }

    const first = this.mPath2DataReceivedError.get(path);
    this.mPath2DataRequestedCount.delete(path);
    this.mPath2DataReceivedError.delete(path);
    return first ? { error: first } : {};
  }
}
export default DataRequests;
