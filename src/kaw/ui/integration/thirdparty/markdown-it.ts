import MarkdownIt from 'markdown-it';

const markdown = new MarkdownIt({ html: false }).disable('image');
const withoutTables = new MarkdownIt({ html: false }).disable(['image', 'table']);

/**
 * Markup in the text stays text, and no link leads to a script. Whoever writes a text that others see can't
 * learn from a picture on a server of theirs who reads it, and when.
 */
function renderMarkdown(text: string): string {
  return (isSparse(text) ? withoutTables : markdown).render(text);
}

export default renderMarkdown;

/**
 * Whether a table could have more cells than the text has room for. Rows get those that they lack, so 10 KB of a note would
 * hold the page for half a minute.
 */
function isSparse(text: string): boolean {
  const lines = text.split(/[\r\n]+/).filter((line) => line.trim());
  // each table has a line of nothing else below its head
  const columns = lines
    .filter((line) => !/[^\s>|:-]/.test(line))
    .reduce((most, line) => Math.max(most, line.split('|').length), 0);
  return columns * lines.length > 2 * text.length;
}
