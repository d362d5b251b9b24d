/** The selectors that a sketch knows: one class, or one attribute with its value. */

type Matcher = (element: Pick<Element, 'getAttribute'>) => boolean;

const SELECTOR = /^(?:\.([\w-]+)|\[([\w-]+)="([^"]*)"\])$/;

function matcherOf(selector: string): Matcher {
  const [, className, attribute, value] = SELECTOR.exec(selector) ?? [];

  if (className) {
    const word = new RegExp(`(?:^| )${className}(?: |$)`);
    return (element) => word.test(element.getAttribute('class') ?? '');
  }
  if (attribute) {
    return (element) => element.getAttribute(attribute) === value;
  }
  throw new Error(`A sketch cannot be searched for "${selector}"`);
}

export default matcherOf;
