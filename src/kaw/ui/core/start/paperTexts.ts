const CLASS = 'kawUiPaperText';
const INPUTS = '[data-kaw-ui] input:not([type=password], [type=file])';

/** An input has one line, and on paper nobody can scroll in it: one that is too narrow gives way to its text. */
const paperTexts = {
  /** To be called when the page is laid out for paper. */
  show(): void {
    const inputs = [...document.querySelectorAll<HTMLInputElement>(INPUTS)];
    for (const input of inputs.filter((each) => each.scrollWidth > each.clientWidth)) {
      const text = document.createElement('div');
      text.className = `${input.className} ${CLASS}`;
      text.style.cssText = input.style.cssText;
      text.dir = input.dir;
      text.textContent = input.value;
      input.before(text);
    }
  },

  hide(): void {
    for (const text of document.querySelectorAll(`.${CLASS}`)) {
      text.remove();
    }
  },
};
export default paperTexts;
