import purify from './purify.ts';
import URLListValidator from './URLListValidator.ts';

/** More places for URLs, which nobody needs beside href and src. */
const FURTHER_URLS = ['background', 'cite', 'poster', 'srcset'];

/** A press on what has one of these presses a button of the page, or lays something over all of it. */
const REACHING_OUT = ['for', 'command', 'commandfor', 'popover', 'popovertarget'];

/** For screen readers, these take a part of the page into the text, or leave nothing but the text. */
const TAKING_OVER = ['aria-owns', 'aria-modal'];

/**
 * The markup without anything that could run code or disturb the page: scripts, event handlers, style
 * sheets, forms, unknown elements, and URLs that `URLListValidator` refuses. The text itself may bring
 * images along. Its ids get a prefix, so that they are never taken for those of controls.
 */
function sanitizeHTML(html: string): string {
  const body = purify(html, {
    USE_PROFILES: { html: true },
    FORBID_TAGS: ['style', 'form'],
    FORBID_ATTR: [...FURTHER_URLS, ...REACHING_OUT, ...TAKING_OVER],
  });

  for (const name of ['href', 'src']) {
    for (const element of body.querySelectorAll(`[${name}]`)) {
      const url = element.getAttribute(name)!;
      const isOwnImage = name === 'src' && url.startsWith('data:image/');
      if (!isOwnImage && !URLListValidator.validate(url)) {
        element.removeAttribute(name);
      }
    }
  }
  return body.innerHTML;
}

export default sanitizeHTML;
