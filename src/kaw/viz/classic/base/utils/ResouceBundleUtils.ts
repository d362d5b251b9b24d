const ResouceBundleUtils = {
  /**
   * Puts the values in the places "{0}", "{1}" and so on, one after the other: a place that comes with a
   * value is filled by a later one.
   */
  substitute(text: string | null | undefined, values: readonly unknown[] = []): string {
    return values.reduce<string>(
      (filled, value, index) => filled.replaceAll(`{${index}}`, () => String(value)),
      text ?? '',
    );
  },
};

export default ResouceBundleUtils;
