const CLASS = 'kawMPaperText';
const INPUTS = 'input.kawMInputBaseInner:not([type=password])';

/**
 * An input has one line, and on paper nobody can scroll in it. So its text stands there in its place, in as many
 * lines as it needs. To be called once, for all fields.
 */
function paperTexts(): void {
  // the browser lays out the page for paper, and counts the sheets, after this event
  window.addEventListener('beforeprint', () => {
    for (const input of document.querySelectorAll<HTMLInputElement>(INPUTS)) {
      const text = document.createElement('div');
      text.className = `${input.className} ${CLASS}`;
      text.style.cssText = input.style.cssText;
      text.dir = input.dir;
      text.textContent = input.value;
      input.before(text);
    }
  });
  window.addEventListener('afterprint', () => {
    for (const text of document.querySelectorAll(`.${CLASS}`)) {
      text.remove();
    }
  });
}

export default paperTexts;
