/** Whether a style sheet of the page says something of the class. Sheets of other origins keep to themselves. */
function hasStyleRule(name: string): boolean {
  const pattern = new RegExp(`\\.${name}(?![\\w-])`);

  return Array.from(document.styleSheets).some((sheet) => {
    try {
      return Array.from(sheet.cssRules).some((rule) =>
        pattern.test((rule as CSSStyleRule).selectorText ?? ''),
      );
    } catch {
      return false;
    }
  });
}

export default hasStyleRule;
