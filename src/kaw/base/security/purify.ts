import DOMPurify, { type Config } from 'dompurify';

/** Styles that load something, or lay the text over the page; with escapes, any of them may be meant. */
const REACHING_STYLE = /\\|url\(|image-set|image\(|src\(|position/i;

/**
 * What all sanitisers share: the body of a document that holds what `config` allows of the markup. It
 * has no code, no data attributes and no styles that reach out, and its ids have a prefix.
 */
function purify(markup: string, config: Config): HTMLElement {
  const body = DOMPurify.sanitize(markup, {
    ...config,
    ALLOW_DATA_ATTR: false,
    SANITIZE_NAMED_PROPS: true,
    RETURN_DOM: true,
  }) as HTMLElement;

  for (const element of body.querySelectorAll('[style]')) {
    if (REACHING_STYLE.test(element.getAttribute('style')!)) {
      element.removeAttribute('style');
    }
  }
  return body;
}

export default purify;
