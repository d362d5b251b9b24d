const CLASS = 'kawUiPaperText';
const INPUTS = '[data-kaw-ui] input:not([type=password], [type=file])';

/** Each adds to the last one. Words break only at the end: an amount in two lines reads as two. */
const LOOKS = [
  ...[0.9, 0.8, 0.7, 0.6, 0.5].map((size) => `font-size: ${size}em;`),
  'overflow-wrap: anywhere;',
];

/**
 * An input has one line, and on paper nobody can scroll in it: over one that is too narrow lies its text, in
 * lines as small as they need to be. Nothing around it moves, since the browser has counted the sheets by now
 * and prints no more of them.
 */
const paperTexts = {
  /** To be called when the page is laid out for paper, and again for other paper. */
  show(): void {
    this.hide();
    const inputs = [...document.querySelectorAll<HTMLInputElement>(INPUTS)];
    const narrow = inputs.filter((each) => each.scrollWidth > each.clientWidth);
    const places = narrow.map(placeOf);
    let texts = narrow.map((input, index) => {
      const text = document.createElement('div');
      text.className = `${input.className} ${CLASS}`;
      text.style.cssText = `${input.style.cssText}; ${places[index]}`;
      text.dir = input.dir;
      text.textContent = input.value;
      input.before(text);
      return text;
    });

    for (const look of LOOKS) {
      texts = texts.filter(isTooLong);
      for (const text of texts) {
        text.style.cssText += look;
      }
    }
    // what nobody could read ends in "…" instead
    for (const text of texts.filter(isTooLong)) {
      text.remove();
    }
  },

  hide(): void {
    for (const text of document.querySelectorAll(`.${CLASS}`)) {
      text.remove();
    }
  },
};
export default paperTexts;

function placeOf({ offsetLeft, offsetTop, offsetWidth, offsetHeight }: HTMLElement): string {
  return `left: ${offsetLeft}px; top: ${offsetTop}px; width: ${offsetWidth}px; height: ${offsetHeight}px;`;
}

function isTooLong(text: HTMLElement): boolean {
  return text.scrollWidth > text.clientWidth || text.scrollHeight > text.clientHeight;
}
