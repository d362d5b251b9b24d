/** The base of the records of locale texts, whose accessors set with a value and read without one. */
export class TextRecord {
  private readonly texts = new Map<string, string | null>();

  protected access(name: string, value?: string | null): string | null {
    if (value !== undefined) {
      this.texts.set(name, value);
    }
    return this.texts.get(name) ?? null;
  }
}

export default TextRecord;
