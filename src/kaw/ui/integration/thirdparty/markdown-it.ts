import MarkdownIt from 'markdown-it';

const markdown = new MarkdownIt({ html: false }).disable('image');

/**
 * Markup in the text stays text, and no link leads to a script. Whoever writes a text that others see can't
 * learn from a picture on a server of theirs who reads it, and when.
 */
function renderMarkdown(text: string): string {
  return markdown.render(text);
}

export default renderMarkdown;
